/** An answer with its optional fields too: whoever maps a row to it can forget none. */
export type WholeAnswer<Answer> = { [Field in keyof Required<Answer>]: Answer[Field] }

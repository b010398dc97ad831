/** The ticked members after a box was pressed, each once, the latest last. */
export const withTick = <Member>(ticked: readonly Member[], member: Member, isTicked: boolean): Member[] => {
  const others = ticked.filter(one => one !== member)
  return isTicked ? [...others, member] : others
}

/** Adds `member` at the end of the ticked list, or removes it; never duplicates it. */
export const withTick = <Member>(ticked: readonly Member[], member: Member, isTicked: boolean): Member[] => {
  const others = ticked.filter(one => one !== member)
  return isTicked ? [...others, member] : others
}

/** Something that can be done to a document, to one of its lines, or to all ticked documents of a list. */
export interface Action {
  label: string
  /** What takes back stands plain, what destroys stands red; the others lead on. */
  kind?: 'undo' | 'delete'
  path: string
  /** Asked before it happens. Fields of a document or a line may stand in braces; ticked rows are asked about at once. */
  confirm?: string
  /** The user gives an opinion, which is sent along. */
  opinion?: true
  /** Said when it is done; in a list of each row, whose fields may stand in braces. */
  done: string
}

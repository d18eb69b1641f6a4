import { phone } from '../platform'
import { unsent, type Unsent } from './stores'
import { alert } from './tips'

/** A stored bill, while something that goes with it is `left` to be stored, such as its photos. */
interface StoredBill extends Unsent {
  left?: string
}

/** Something is being stored with its bill. */
export const storing = (name: string, work: Promise<unknown>) => phone.atWork(name, work)

/** Says once what has not gone with its bill, unless a tab is still at it. Several may ask at the same time. */
export async function tellWhatIsLeft(things: readonly { name: string; thing: StoredBill }[]) {
  for (const { name, thing } of things) {
    if (!thing.left || (await phone.isAtWork(name))) continue
    let note: StoredBill | undefined
    await unsent.change<StoredBill>(name, now => void (note = now))
    if (note?.left) void alert(note.says + '\n请修改该单据，重新添加图片。')
  }
}

/*
 * Checks that a transfer made from received goods is saved with its quantity in InQuantity,
 * whichever key the proposal used.
 */
import { expect, it } from 'vitest'
import { linesOf, openForm } from '../kit/testing'
import { loggedInPhone, serve } from '../testing'
import { SNTransferOutCiteCreate } from './index'

// The third case matters most: a zero InQuantity must give way to OutQuantity, although the text
// '0.0000' is truthy in JavaScript.
it.each([{ InQuantity: '3.0000' }, { OutQuantity: 3 }, { InQuantity: '0.0000', OutQuantity: '3' }])(
  'sends on what has been received, proposed as %j',
  async quantity => {
    loggedInPhone()
    const MainTable = [{ WareHouseCode: 'W1', CountermanCode: 'P1', IsExistLocation: 0 }]
    const proposal = { code: 200, data: { MainTable, SubTable: [{ MatInCode: 'M1', ...quantity }] } }
    const server = serve({ '/SNTransferOut/IngoingCreate': proposal })
    const { form } = await openForm(SNTransferOutCiteCreate, { id: ['7'], code: 1 })
    await form.insert()
    // The number 3 and the text '3' are both sent as '3.0000'.
    expect(linesOf(server.bodies('/SNTransferOut/Insert')[0])).toMatchObject([{ InQuantity: '3.0000' }])
  },
)

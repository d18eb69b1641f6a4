/*
 * Defines two kinds of documents that a production plan can be made from: a demand for a product
 * and a gap in its stock. Both share the same base and product fields, and agree fills in the
 * quantities of their samples.
 */
import type { BillKind } from '../../firm.ts'
import { text, type Row } from '../../answers.ts'
import { threeStates } from '../../bills/shapes.ts'
import { daysAfter } from '../../random.ts'
import { ownMake } from './shared.ts'

/** What a plan may answer to besides sales orders. None of these has pages here. */
const demand = {
  ...ownMake,
  prefix: 'XQ',
  states: threeStates,
  status: 'Demand',
}

const product = `MatInCode MaterialCode MaterialName SpeciModel MaterialCharacter MaterialSortCode UnitCode`

const PIECES = [2, 5, 8, 10, 20, 30]

export const demands: Record<string, BillKind> = {
  PlanOrder: {
    ...demand,
    title: '生产需求',
    id: 'PlanOrderID',
    number: 'PlanOrderCode',
    header: `${product} AssignDate RequirementTypeCode ManufactureDate DeliveryDate TrackingCode OrderQuantity`,
    agree({ header }, { one }) {
      header.OrderQuantity = one(PIECES)
      header.DeliveryDate = daysAfter(text(header.BillDate), 20)
    },
  },
  /** One for each product of which there is less than there should be. */
  ProductGap: {
    ...demand,
    title: '生产缺口',
    id: 'ProductGapID',
    number: 'ProductGapCode',
    each: 'OwnMake',
    header: `${product} SafetyStockQuantity InventoryQuantity ROCOrderQuantity PRCOrderQuantity SellOrderQuantity
      RabbetStockQuantity`,
    agree({ header }, { one, whole }) {
      // The figures are kept apart so that the gap can be worked out from them before all go into
      // the header. Even the lowest draw, 2 + 6 - 4 - 3, leaves a gap of 1, so there is something
      // to plan.
      const figures = {
        SafetyStockQuantity: one(PIECES),
        InventoryQuantity: whole(0, 4),
        ROCOrderQuantity: 0,
        PRCOrderQuantity: whole(0, 3),
        SellOrderQuantity: whole(6, 30),
      }
      Object.assign(header, figures, { RabbetStockQuantity: gapIn(figures) })
    },
  },
}

/**
 * What should lie in stock and what is ordered, less what is there or planned: 10 + 12 - 3 - 2
 * gives 17.
 */
const gapIn = (row: Row) =>
  Number(row.SafetyStockQuantity) +
  Number(row.SellOrderQuantity) -
  Number(row.InventoryQuantity) -
  Number(row.PRCOrderQuantity)

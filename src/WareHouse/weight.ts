import { follower, ifNew, type Field } from '../kit'

/** Lines tell their weight, too, which is their quantity. */
export const weighedAs = (quantity: Field): Field[] => [
  follower('NetWeightQuantity', quantity),
  ...ifNew(0, 'NetMoistureRate', 'ComMoistureRate'),
  follower('ComWeightQuantity', quantity),
  ...ifNew(0, 'PartBoxNumber'),
]

/*
 * Prints a line for each finished test that carries a figure in its meta, with the measured value
 * beside the budget, and adds a line for a failure.
 */
import type { Reporter, TestCase, TestModule } from 'vitest/node'

const line = (...cells: string[]) =>
  process.stdout.write(
    cells.map((cell, place) => (place ? cell.padStart(12) : cell.padEnd(64))).join('') + '\n',
  )

/** Prints each figure beside its budget. */
export default class Table implements Reporter {
  onInit() {
    line('', 'measured', 'budget')
  }
  onTestCaseResult(test: TestCase) {
    const { figure } = test.meta()
    if (figure) line(test.name, ...[figure.value, figure.budget].map(it => `${it} ${figure.unit}`))
    const { state, errors } = test.result()
    // The figure is noted before it is compared, so a failed test that has one went over its
    // budget; without one, the measuring itself broke.
    if (state === 'failed') line(`  ${figure ? 'OVER BUDGET' : errors[0]?.message}`)
  }
  onTestModuleEnd(module: TestModule) {
    for (const error of module.errors()) line(`${module.moduleId}: ${error.message}`)
  }
}

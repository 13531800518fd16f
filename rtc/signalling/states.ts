import type { Logger } from '../log/Logger'

export enum RoomState {
  Created,
  Entering,
  EnterFailed,
  EnterTimeout,
  Entered,
  Exiting,
  ExitTimeout,
  Exited,
  Destroyed,
}

/** A publication or a subscription. */
export enum ExchangeState {
  Create,
  Opening,
  Open,
  Reopening,
  Closing,
  Closed,
}

/** Where each state may lead. A state that isn't listed is final. */
type Table<State extends number> = Partial<Record<State, State[]>>

const rooms: Table<RoomState> = {
  [RoomState.Created]: [RoomState.Entering, RoomState.Destroyed],
  [RoomState.Entering]: [RoomState.Entered, RoomState.EnterFailed, RoomState.EnterTimeout, RoomState.Destroyed],
  [RoomState.Entered]: [RoomState.Exiting, RoomState.Destroyed],
  [RoomState.Exiting]: [RoomState.Exited, RoomState.ExitTimeout, RoomState.Destroyed],
}

const exchanges: Table<ExchangeState> = {
  [ExchangeState.Create]: [ExchangeState.Opening],
  [ExchangeState.Opening]: [ExchangeState.Open, ExchangeState.Reopening, ExchangeState.Closing, ExchangeState.Closed],
  [ExchangeState.Open]: [ExchangeState.Reopening, ExchangeState.Closing],
  // a second loss may come before the first recovery is answered
  [ExchangeState.Reopening]: [ExchangeState.Reopening, ExchangeState.Open, ExchangeState.Closing, ExchangeState.Closed],
  [ExchangeState.Closing]: [ExchangeState.Closed],
}

/** Guards a life cycle: a change that isn't allowed is refused and logged, and its owner drops the operation. */
export class StateMachine<State extends number> {
  current = 0 as State

  constructor(
    private logger: Logger,
    private name: string,
    private names: Record<number, string>,
    private table: Table<State>,
  ) {}

  setState(target: State) {
    const change = `state change from ${this.names[this.current]} to ${this.names[target]}`
    if (!this.table[this.current]?.includes(target)) {
      this.logger.error(`${this.name} : INVALID ${change}`)
      return false
    }
    this.logger.info(`${this.name} : ${change}`)
    this.current = target
    return true
  }

  is(...states: State[]) {
    return states.includes(this.current)
  }
}

export const roomState = (logger: Logger) => new StateMachine<RoomState>(logger, 'RoomState', RoomState, rooms)
export const exchangeState = (logger: Logger, name: string) =>
  new StateMachine<ExchangeState>(logger, name, ExchangeState, exchanges)

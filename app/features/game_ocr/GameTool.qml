import Quelta.GameOcr

/// A button that is no larger than its sign needs.
QueltaButton { kind: QueltaButton.GhostCompact; size: 36 }

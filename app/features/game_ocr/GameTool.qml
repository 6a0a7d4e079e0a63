import Quelta.GameOcr

/// Compact icon button.
QueltaButton { kind: QueltaButton.GhostCompact; size: 36 }

import Quelta.Kit
import Quelta.Texts

/// Loads a page again.
QueltaButton {
    kind: QueltaButton.Ghost
    text: Tr.common.refresh
    icon.name: "refresh-cw"
}

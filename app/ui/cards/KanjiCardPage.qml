import QtQuick
import Quelta.Cards

AnchoredPopover {
    id: page
    required property KanjiLookup model
    expected: 180
    Accessible.name: model.state.kanji
    KanjiCard { card: page.model.state; onReported: Nav.pop(true) }
}

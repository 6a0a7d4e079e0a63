import Quelta.Cards

AnchoredPopover {
    id: page
    required property KanjiLookup model
    expected: 180
    KanjiCard { card: page.model.state; onReported: Nav.pop(true) }
}

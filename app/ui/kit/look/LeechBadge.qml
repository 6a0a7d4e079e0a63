import Quelta.Kit
import Quelta.Texts

/// Badge for a word that is often forgotten (leech).
Tag {
    iconName: "triangle-alert"
    ink: Theme.warning
    text: Tr.wordDetail.leech
}

import Quelta.Kit
import Quelta.Texts

/// Says that the learner keeps failing this word.
Tag {
    iconName: "triangle-alert"
    ink: Theme.warning
    text: Tr.wordDetail.leech
}

import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Marks a word that the learner keeps failing.
Icon {
    name: "triangle-alert"
    color: Theme.warning
    Accessible.role: Accessible.Graphic
    Accessible.name: Tr.wordDetail.leech
}

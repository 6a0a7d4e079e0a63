import Quelta.Kit
import QtQuick

/// The small title of a section. Hangul stands closer than Latin letters: tracking would pull its
/// words apart.
Label {
    font: /[\uac00-\ud7a3]/.test(text) ? Theme.face(12, 600, 0) : Theme.labelMedium
    color: Theme.mutedForeground
    Accessible.role: Accessible.Heading
}

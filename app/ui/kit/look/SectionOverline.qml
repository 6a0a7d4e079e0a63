import Quelta.Kit
import QtQuick

/// Small section title. Without letter spacing in Korean, where it would break up the words.
Label {
    font: /[\uac00-\ud7a3]/.test(text) ? Theme.face(12, 600, 0) : Theme.labelMedium
    color: Theme.mutedForeground
    Accessible.role: Accessible.Heading
}

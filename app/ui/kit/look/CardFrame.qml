import Quelta.Kit
import QtQuick

/// Surface of a card.
Rectangle {
    radius: 12
    color: Theme.cardSurface
    border { width: 1; color: Theme.outline }
}

import Quelta.Kit
import QtQuick

/// The logo.
Image {
    property bool dark: Theme.dark
    width: 260
    height: width * 250 / 1024
    sourceSize { width: width; height: height }
    fillMode: Image.PreserveAspectFit
    source: "image://drawing/images/quelta_wordmark" + (dark ? "_dark" : "")
    Accessible.role: Accessible.Graphic
    Accessible.name: "Quelta"
}

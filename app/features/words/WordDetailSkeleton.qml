import QtQuick
import Quelta.Words

Skeleton {
    anchors.fill: parent
    Column {
        x: Math.round((parent.width - width) / 2)
        y: 8
        width: Math.min(parent.width, Theme.measure) - 40
        spacing: 33
        SkeletonBone { height: 156; radius: 16 }
        SkeletonBone { height: 64 }
        SkeletonBone { height: 64 }
    }
}

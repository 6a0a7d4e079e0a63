import Quelta.Kit
import QtQuick

/// Avatar, or the initial if there is none. Clickable if enabled.
Pressable {
    id: avatar
    property string avatarUrl
    property string nickname
    property string email
    property real size: 48
    default property alias badge: corner.data      // badge at the lower right edge

    enabled: false
    implicitWidth: size
    implicitHeight: size
    Accessible.role: enabled ? Accessible.Button : Accessible.Graphic
    Accessible.name: text

    background: Item {
        Rectangle {
            visible: !picture.there || fade.running
            anchors.fill: parent
            radius: width / 2
            color: Theme.primary
            Label {
                objectName: "avatar-initial"
                anchors { fill: parent; margins: parent.width / 8 }
                horizontalAlignment: Text.AlignHCenter
                verticalAlignment: Text.AlignVCenter
                fontSizeMode: Text.HorizontalFit
                text: picture.initialOf(avatar.nickname || avatar.email || "U")
                // decorative, so it doesn't scale with the text size
                font: Theme.face(avatar.size * 0.4 / Appearance.textScale, 600, 0)
                color: Theme.primaryInk
                Accessible.ignored: avatar.text
            }
        }
        AvatarPicture {
            id: picture
            objectName: "avatar-picture"
            anchors.fill: parent
            radius: width / 2
            address: avatar.avatarUrl
            onArrived: fade.start()
            NumberAnimation on opacity {
                id: fade
                running: false
                from: 0
                to: 1
                duration: Theme.time(300)
            }
        }
        Rectangle {
            anchors.fill: parent
            radius: width / 2
            color: Theme.primaryInk
            opacity: avatar.tint
        }
        FocusRing { corner: avatar.size / 2; visible: avatar.ringed }
    }
    contentItem: Item {
        Item {
            id: corner
            x: parent.width + 2 - width
            y: parent.height + 2 - height
            width: childrenRect.width
            height: childrenRect.height
        }
    }
}

pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Gallery

GalleryPage {
    id: page
    readonly property list<string> states: ["Rest", "Pointer", "Pressed", "Keyboard", "Off", "Busy"]
    readonly property real cell: (712 - 5 * 12) / 6

    component State: QueltaButton {
        property string state
        tint: state === "Pointer" ? 0.08 : state === "Pressed" ? 0.12 : ringed ? 0.10 : 0
        ringed: state === "Keyboard"
        enabled: state !== "Off"
        busy: state === "Busy"
    }
    component States: Row {
        id: row
        property int kind
        property string text
        property string icon
        property bool selected
        spacing: 12
        Repeater {
            model: page.states
            Item {
                required property string modelData
                width: page.cell
                height: button.height
                State {
                    id: button
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: iconOnly || chip ? implicitWidth : parent.width
                    kind: row.kind
                    text: row.text
                    icon.name: row.icon
                    selected: row.selected
                    state: parent.modelData
                }
            }
        }
    }

    Column {
        spacing: 12
        Row {
            spacing: 12
            Repeater {
                model: page.states
                Label {
                    required property string modelData
                    width: page.cell
                    horizontalAlignment: Text.AlignHCenter
                    text: modelData
                    font: Theme.labelLarge
                    color: Theme.mutedForeground
                }
            }
        }
        States { kind: QueltaButton.Primary; text: Tr.common.save }
        States { kind: QueltaButton.Secondary; text: Tr.common.tryAgain }
        States { kind: QueltaButton.Destructive; text: Tr.common.delete }
        States { kind: QueltaButton.Outline; text: Tr.common.cancel }
        States { kind: QueltaButton.Outline; text: Tr.words.addWord; icon: "plus" }
        States { kind: QueltaButton.Chip; text: Tr.common.edit }
        States { kind: QueltaButton.Chip; text: Tr.common.edit; selected: true }
        States { kind: QueltaButton.Ghost; text: Tr.common.refresh; icon: "refresh-cw" }
        States { kind: QueltaButton.GhostCompact; text: Tr.common.refresh; icon: "volume-2" }
        States { kind: QueltaButton.FramedIcon; text: Tr.common.refresh; icon: "pen-line" }
        States { kind: QueltaButton.FilledIcon; text: Tr.common.search; icon: "search" }
    }
    Sample {
        title: "Room too small, text too long"
        QueltaButton { width: 160; text: "One button with far more to say than it has room for" }
        QueltaButton {
            width: 160
            kind: QueltaButton.Outline
            icon.name: "headphones"
            text: "단어장에 있는 단어를 모두 들어 보기"
        }
        QueltaButton { width: 120; kind: QueltaButton.Secondary; text: "Donaudampfschifffahrt" }
        QueltaButton { width: 120; text: "A little too long" }
    }
    Sample {
        title: "Sign in with"
        Column {
            width: 320
            spacing: 12
            GoogleSignInButton { }
            AuthOrDivider { }
            AuthRedirectRow { prompt: Tr.auth.noAccount; action: Tr.auth.signUp }
            AuthTextLink { text: Tr.auth.forgotPassword }
            AuthTextLink { text: Tr.auth.forgotPassword; enabled: false }
        }
    }
}

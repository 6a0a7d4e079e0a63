import QtQuick
import Quelta.Shell

FocusScope {
    id: page
    required property Welcome model

    AuthBottomAnchored {
        anchors.fill: parent
        visible: page.model.greets

        CardFan { weight: 3 }
        component Line: Column {
            property alias title: title.text
            property alias message: message.text
            width: parent.width
            spacing: 4
            Paragraph { id: title; font: Theme.titleSmall }
            Paragraph { id: message; leading: 1.5; color: Theme.mutedForeground }
        }
        Line { title: Tr.onboarding.s1Title; message: Tr.onboarding.s1Body }
        Gap { height: 24 }
        Line { title: Tr.onboarding.s2Title; message: Tr.onboarding.s2Body }
        Gap { height: 24 }
        Line { title: Tr.onboarding.s3Title; message: Tr.onboarding.s3Body }
        Spring { }
        QueltaButton { objectName: "welcome-primary"; width: parent.width; text: Tr.onboarding.start; focus: true; onClicked: page.model.finish() }
        Gap { height: 32 }
    }
}

import QtQuick
import Quelta.Auth

AuthBottomAnchored {
    id: page
    required property ConsentForm model
    topGap: true

    AuthBranding { title: Tr.consent.title }
    Gap { height: 12 }
    Paragraph {
        horizontalAlignment: Text.AlignHCenter
        leading: 1.5
        text: Tr.consent.description
        color: Theme.mutedForeground
    }
    Gap { height: 12 }
    FlexibleSpacer { }
    JlptSelector {
        keyPrefix: "consent"
        level: page.model.state.jlptLevel
        onChosen: level => page.model.chooseLevel(level)
    }
    Gap { height: 20 }
    Agreements { id: agreements; keyPrefix: "consent"; onCompleted: submit.forceActiveFocus() }
    Gap { height: 32 }
    QueltaButton {
        id: submit
        objectName: "consent-submit"
        width: parent.width
        text: Tr.consent.submit
        enabled: agreements.termsAgreed && agreements.privacyAgreed
        busy: page.model.busy
        onClicked: page.model.submit()
    }
    Gap { height: 12 }
    QueltaButton {
        objectName: "consent-signout"
        kind: QueltaButton.Outline
        width: parent.width
        text: Tr.consent.signOut
        enabled: !page.model.busy
        onClicked: page.model.signOut()
    }
    Gap { height: 32 }
}

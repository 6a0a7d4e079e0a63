import QtQuick
import Quelta.Auth

AuthPage {
    id: page
    required property ConsentForm model
    topGap: true

    AuthBranding { title: Tr.consent.title }
    Gap { height: 12 }
    Label { width: parent.width; horizontalAlignment: Text.AlignHCenter; wrapMode: Text.Wrap; leading: 1.5; text: Tr.consent.description; color: Theme.mutedForeground }
    Gap { height: 32 }
    JlptSelector { keys: "consent"; level: page.model.state.jlptLevel; onChosen: level => page.model.chooseLevel(level) }
    Gap { height: 20 }
    ConsentCheckboxRow { id: terms; objectName: "consent-terms-checkbox"; text: Tr.auth.termsAgree; policy: PolicyLink.Terms }
    Gap { height: 8 }
    ConsentCheckboxRow { id: privacy; objectName: "consent-privacy-checkbox"; text: Tr.auth.privacyAgree; policy: PolicyLink.Privacy }
    Gap { height: 32 }
    QueltaButton {
        objectName: "consent-submit"
        width: parent.width
        text: Tr.consent.submit
        enabled: terms.checked && privacy.checked && !page.model.state.submitting
        busy: page.model.state.submitting
        onClicked: page.model.submit()
    }
    Gap { height: 12 }
    QueltaButton {
        objectName: "consent-signout"
        kind: QueltaButton.Outline
        width: parent.width
        text: Tr.consent.signOut
        enabled: !page.model.state.submitting
        onClicked: page.model.signOut()
    }
    Gap { height: 32 }
}

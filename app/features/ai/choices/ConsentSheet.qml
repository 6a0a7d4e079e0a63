import QtQuick
import Quelta.Ai

/// Consent for sending data to a provider. Returns whether the user agrees.
QueltaSheet {
    id: sheet
    property bool claude
    property string model              // for conversations
    property string scanModel          // for scans and images
    readonly property var copy: claude ? Tr.claudeConsent : Tr.openAiConsent

    component Heading: Paragraph {
        topPadding: 24
        bottomPadding: 6
        font: Theme.face(15, 600, 0)           // no heading, which Orca omits in a dialog
    }
    component Body: Paragraph { leading: 1.5; font: Theme.bodyMedium; color: Theme.mutedForeground }
    component Point: Item {
        property alias text: body.text
        width: parent.width
        height: body.height + 4
        Label {
            x: 4
            y: body.above
            text: "·"
            color: Theme.mutedForeground
            Accessible.ignored: true
        }
        Body { id: body; x: 16; width: parent.width - x }
    }

    most: height * 0.85
    title: copy.title
    description: copy.lead
    onRejected: Nav.pop(false)
    Heading { topPadding: 4; text: sheet.copy.whoTitle }
    Body { text: sheet.copy.selectedModelBody(sheet.model, sheet.scanModel) }
    Heading { text: sheet.copy.whatTitle }
    Point { text: sheet.copy.what1 }
    Point { text: sheet.copy.whatAttachments }
    Point { text: sheet.copy.what2 }
    Point { text: sheet.copy.what3 }
    Point { text: sheet.copy.what4 }
    Point { text: sheet.copy.what5 }
    Point { text: sheet.copy.what6 }
    Heading { text: sheet.copy.costTitle }
    Body { text: sheet.copy.costBody }
    Heading { text: sheet.copy.termsTitle }
    Body { text: sheet.copy.termsBody }
    Heading { text: sheet.copy.keyTitle }
    Body { text: sheet.copy.keyBody }
    Heading { text: sheet.copy.sameTitle }
    Body { text: sheet.copy.sameBody }
    Heading { text: sheet.copy.stopTitle }
    Body { text: sheet.copy.stopBody }
    footer: CtaBar {
        primary: QueltaButton {
            objectName: "openai-consent-agree"
            text: sheet.copy.agree
            onClicked: Nav.pop(true)
        }
        secondary: QueltaButton {
            objectName: "openai-consent-decline"
            kind: QueltaButton.Outline
            text: sheet.copy.decline
            onClicked: Nav.pop(false)
        }
    }
}

import QtQuick
import Quelta.Auth

// What everybody agrees to who has an account.
Column {
    id: rows
    property string keyPrefix
    property bool termsAgreed
    property bool privacyAgreed
    signal termsPressed()
    signal privacyPressed()
    width: parent ? parent.width : 320
    spacing: 8

    ConsentCheckboxRow {
        controlKey: rows.keyPrefix + "-terms-checkbox"
        linkKey: "policy-terms-link"
        text: Tr.auth.termsAgree
        linkText: Tr.privacy.termsLink
        address: Policies.terms
        checked: rows.termsAgreed
        onClicked: rows.termsPressed()
    }
    ConsentCheckboxRow {
        controlKey: rows.keyPrefix + "-privacy-checkbox"
        linkKey: "policy-privacy-link"
        text: Tr.auth.privacyAgree
        linkText: Tr.privacy.policyLink
        address: Policies.privacy
        checked: rows.privacyAgreed
        onClicked: rows.privacyPressed()
    }
}

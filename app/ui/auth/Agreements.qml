import QtQuick
import Quelta.Auth

// Links to the terms that apply to every account.
Column {
    id: rows
    property string keyPrefix
    property alias termsAgreed: terms.checked
    property alias privacyAgreed: privacy.checked
    width: parent ? parent.width : 320
    spacing: 8
    /// Both were just ticked, so Enter is meant for the form.
    signal completed()
    function toggle(box: var): void {
        box.checked = !box.checked
        if (termsAgreed && privacyAgreed) completed()
    }

    ConsentCheckboxRow {
        id: terms
        controlKey: rows.keyPrefix + "-terms-checkbox"
        linkKey: "policy-terms-link"
        text: Tr.auth.termsAgree
        linkText: Tr.privacy.termsLink
        address: Policies.terms
        onClicked: rows.toggle(this)
    }
    ConsentCheckboxRow {
        id: privacy
        controlKey: rows.keyPrefix + "-privacy-checkbox"
        linkKey: "policy-privacy-link"
        text: Tr.auth.privacyAgree
        linkText: Tr.privacy.policyLink
        address: Policies.privacy
        onClicked: rows.toggle(this)
    }
}

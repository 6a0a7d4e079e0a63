import Quelta.Auth

// Password field with a button to show the text.
AuthTextField {
    obscured: true
    toggleable: true
    sensitiveInput: true
}

import Quelta.Auth

// A password, hidden until the learner wants to see it.
AuthTextField {
    obscured: true
    toggleable: true
    sensitiveInput: true
}

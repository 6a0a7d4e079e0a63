import Quelta.Words

/// Stands there until what was shared has come.
QueltaLoading {
    required property ViewModel model
    label: Tr.share.receiving
}

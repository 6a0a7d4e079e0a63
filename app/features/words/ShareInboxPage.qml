import Quelta.Words

/// Placeholder while shared content is loading.
QueltaLoading {
    required property ViewModel model
    label: Tr.share.receiving
}

import Quelta.Kit
import QtQuick

/// Shows the content of a view model, a skeleton or spinner while it loads, or its failure with a
/// retry button. During a refresh the old content stays; it is faded if it belongs to other
/// parameters.
AsyncArea {
    id: view
    property alias loadingLabel: loading.label
    default property alias content: body.data
    property alias skeleton: placeholder.data        // without one, the spinner shows at once
    property alias emptyState: nothing.data

    readonly property bool bare: empty && nothing.children.length > 0
    focus: true
    hasPlaceholder: placeholder.children.length > 0
    onRefreshMissed: Notices.show(Tr.common.loadFailed, Notices.Warning)

    FocusScope {
        id: body
        anchors.fill: parent
        focus: !view.bare
        visible: view.stage === AsyncArea.Content && !view.bare
        opacity: view.of?.beingReplaced ? 0.5 : 1
        Behavior on opacity { NumberAnimation { duration: Theme.normal } }
    }
    FocusScope {
        id: nothing
        anchors.fill: parent
        focus: view.bare
        visible: view.stage === AsyncArea.Content && view.bare
    }
    Item { id: placeholder; anchors.fill: parent; visible: view.stage === AsyncArea.Placeholder }
    QueltaLoading { id: loading; anchors.fill: parent; visible: view.stage === AsyncArea.Indicator }
    ErrorState {
        anchors.fill: parent
        visible: view.stage === AsyncArea.Failure
        detail: visible ? view.failure : ""
        onRetry: {
            (view.bare ? nothing : body).forceActiveFocus()  // from the button, which disappears
            view.of.refresh()
        }
    }
}

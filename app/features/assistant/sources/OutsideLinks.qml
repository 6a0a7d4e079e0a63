pragma Singleton
import QtQuick
import Quelta.Assistant

/// The one way out of a reply: into the browser.
QtObject {
    function open(address: url) {
        if (!Qt.openUrlExternally(address)) Notices.show(Tr.common.loadFailed, Notices.Warning)
    }
}

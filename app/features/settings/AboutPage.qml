import QtQuick
import Quelta.Auth
import Quelta.Settings

QueltaPage {
    id: page
    property int taps: 0                // clicks on the version: the seventh opens the error log

    title: Tr.settings.about
    ScrollColumn {
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 24

        SettingsRow {
            objectName: "settings-developer"
            text: Tr.settings.developer
            value: "Quelta"
            outside: true
            onClicked: Qt.openUrlExternally(Policies.site)
        }
        SettingsRow {
            objectName: "settings-open-source"
            text: Tr.settings.openSource
            onClicked: Nav.push("/settings/licences")
        }
        SettingsRow {
            objectName: "settings-data-sources"
            text: Tr.settings.dataSources
            last: true
            onClicked: Nav.push("/settings/data-sources")
        }
        Gap { height: 24 }
        Row {
            anchors.horizontalCenter: parent.horizontalCenter
            spacing: 16
            PolicyLink {
                objectName: "settings-privacy-policy"
                text: Tr.settings.privacyPolicy
                address: Policies.privacy
            }
            PolicyLink {
                objectName: "settings-terms-of-service"
                text: Tr.settings.termsOfService
                address: Policies.terms
            }
        }
        Gap { height: 8 }
        Label {
            objectName: "settings-app-version"
            anchors.horizontalCenter: parent.horizontalCenter
            padding: 8
            text: "v" + Qt.application.version
            font: Theme.labelSmall
            color: Theme.mutedForeground
            TapHandler {
                onTapped: {
                    page.taps = (page.taps + 1) % 7
                    if (!page.taps) Nav.push("/settings/error-log")
                }
            }
        }
    }
}

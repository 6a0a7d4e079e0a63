pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Manual

/// Instructions for installing the browser extension on a phone. Only opened by an external link.
QueltaPage {
    id: page
    readonly property var texts: Tr.manual.safari
    readonly property var steps: [
        {
            title: texts.s1Title, body: texts.s1Body, picture: "enable", aspect: 3.0821917808219177,
            shows: texts.enableImage, after: texts.enableFollowUp
        },
        {
            title: texts.menuTitle, body: texts.menuBody, picture: "menu",
            aspect: 3.543307086614173, shows: texts.menuImage
        },
        {
            title: texts.permissionTitle, body: texts.permissionBody, picture: "permission",
            aspect: 0.9493670886075949, shows: texts.permissionImage
        },
        {
            title: texts.s2Title, body: texts.s2Body, picture: "connect",
            aspect: 1.3476263399693722, shows: texts.connectImage
        },
        {
            title: texts.connectPageTitle, body: texts.connectPageBody, picture: "connect-page",
            aspect: 0.945054945054945, shows: texts.connectPageImage
        },
        {
            title: texts.approveTitle, body: texts.approveBody, picture: "approve",
            aspect: 0.8387096774193549, shows: texts.approveImage, after: texts.connectFollowUp
        },
        {
            title: texts.activateTitle, body: texts.activateBody, picture: "activate",
            aspect: 0.8937437934458788, shows: texts.activateImage
        },
        {
            title: texts.s3Title, body: texts.s3Body, picture: "selection",
            aspect: 2.295918367346939, shows: texts.selectionImage
        },
        {
            title: texts.s4Title, body: texts.s4Body, picture: "word-card",
            aspect: 1.761252446183953, shows: texts.wordCardImage
        }
    ]
    readonly property var extras: [
        {
            title: texts.translationTitle, body: texts.translationBody, picture: "translation",
            aspect: 2.5525525525525525, shows: texts.translationImage,
            after: texts.translationFollowUp
        },
        { title: texts.s5Title, body: texts.s5Body },
        { title: texts.s6Title, body: texts.s6Body }
    ]
    readonly property var troubles: [
        { title: texts.missingExtensionTitle, body: texts.missingExtensionBody },
        { title: texts.permissionRequiredTitle, body: texts.permissionRequiredBody },
        { title: texts.reloadedTitle, body: texts.reloadedBody }
    ]

    objectName: "safari-guide-screen"
    title: texts.headerTitle
    ScrollColumn {
        objectName: "safari-guide-steps"
        anchors.fill: parent
        focus: true
        measure: 560
        bottomPadding: 32
        Paragraph { leading: 1.5; text: page.texts.intro; color: Theme.mutedForeground }
        Gap { height: 12 }
        Troubleshooting { title: page.texts.troubleshootingTitle; troubles: page.troubles }
        Repeater {
            model: page.steps.concat(page.extras)
            GuideStep {
                required property var modelData
                required property int index
                step: modelData
                heading: index < page.steps.length
                    ? page.texts.stepTitle(index + 1, modelData.title)
                    : modelData.title
            }
        }
    }
}

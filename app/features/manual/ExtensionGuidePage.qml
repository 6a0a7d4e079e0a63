pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Manual

/// Instructions for installing the browser extension on a phone. Only opened by an external link.
QueltaPage {
    id: page
    readonly property manualSafariTexts texts: Tr.manual.safari

    component Problem: Column {
        property alias title: title.text
        property alias body: body.text
        width: parent ? parent.width : implicitWidth
        topPadding: 12
        spacing: 4
        Paragraph { id: title; font: Theme.titleSmall }
        Paragraph { id: body; leading: 1.5 }
    }

    objectName: "safari-guide-screen"
    title: texts.headerTitle
    ScrollColumn {
        objectName: "safari-guide-steps"
        anchors.fill: parent
        focus: true
        measure: Theme.forText(560)
        bottomPadding: 32
        Paragraph { leading: 1.5; text: page.texts.intro; color: Theme.mutedForeground }
        Gap { height: 12 }
        Troubleshooting {
            title: page.texts.troubleshootingTitle
            Problem {
                title: page.texts.missingExtensionTitle
                body: page.texts.missingExtensionBody
            }
            Problem {
                title: page.texts.permissionRequiredTitle
                body: page.texts.permissionRequiredBody
            }
            Problem {
                title: page.texts.reloadedTitle
                body: page.texts.reloadedBody
            }
        }
        GuideStep {
            heading: page.texts.stepTitle(1, page.texts.s1Title)
            body: page.texts.s1Body
            picture: "enable"
            aspect: 3.0821917808219177
            shows: page.texts.enableImage
            after: page.texts.enableFollowUp
        }
        GuideStep {
            heading: page.texts.stepTitle(2, page.texts.menuTitle)
            body: page.texts.menuBody
            picture: "menu"
            aspect: 3.543307086614173
            shows: page.texts.menuImage
        }
        GuideStep {
            heading: page.texts.stepTitle(3, page.texts.permissionTitle)
            body: page.texts.permissionBody
            picture: "permission"
            aspect: 0.9493670886075949
            shows: page.texts.permissionImage
        }
        GuideStep {
            heading: page.texts.stepTitle(4, page.texts.s2Title)
            body: page.texts.s2Body
            picture: "connect"
            aspect: 1.3476263399693722
            shows: page.texts.connectImage
        }
        GuideStep {
            heading: page.texts.stepTitle(5, page.texts.connectPageTitle)
            body: page.texts.connectPageBody
            picture: "connect-page"
            aspect: 0.945054945054945
            shows: page.texts.connectPageImage
        }
        GuideStep {
            heading: page.texts.stepTitle(6, page.texts.approveTitle)
            body: page.texts.approveBody
            picture: "approve"
            aspect: 0.8387096774193549
            shows: page.texts.approveImage
            after: page.texts.connectFollowUp
        }
        GuideStep {
            heading: page.texts.stepTitle(7, page.texts.activateTitle)
            body: page.texts.activateBody
            picture: "activate"
            aspect: 0.8937437934458788
            shows: page.texts.activateImage
        }
        GuideStep {
            heading: page.texts.stepTitle(8, page.texts.s3Title)
            body: page.texts.s3Body
            picture: "selection"
            aspect: 2.295918367346939
            shows: page.texts.selectionImage
        }
        GuideStep {
            heading: page.texts.stepTitle(9, page.texts.s4Title)
            body: page.texts.s4Body
            picture: "word-card"
            aspect: 1.761252446183953
            shows: page.texts.wordCardImage
        }
        GuideStep {
            heading: page.texts.translationTitle
            body: page.texts.translationBody
            picture: "translation"
            aspect: 2.5525525525525525
            shows: page.texts.translationImage
            after: page.texts.translationFollowUp
        }
        GuideStep {
            heading: page.texts.s5Title
            body: page.texts.s5Body
        }
        GuideStep {
            heading: page.texts.s6Title
            body: page.texts.s6Body
        }
    }
}

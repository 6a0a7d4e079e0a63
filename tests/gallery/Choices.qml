import QtQuick
import Quelta.Gallery

GalleryPage {
    id: page
    property int shown: 1
    property var chosen: 1
    function listed(labels: var): var { return labels.map((label, value) => ({ value, label })) }
    readonly property var themes: [
        { value: 0, label: Tr.settings.themeSystem }, { value: 1, label: Tr.settings.themeLight }, {
        value: 2,
        label: Tr.settings.themeDark
    }]

    Sample {
        title: "Parts of a page"
        SegmentedControl {
            width: 712
            options: page.themes
            value: page.shown
            onPicked: value => page.shown = value
        }
    }
    Sample {
        title: "More parts than room"
        SegmentedControl {
            width: 240
            value: 3
            options: page.listed(["내 단어장", "구독한 단어장", "Shared wordbooks", "Idioms"])
        }
    }
    Sample {
        title: "All in sight"
        OptionChips {
            options: page.themes
            value: page.chosen
            canDeselect: true
            onPicked: value => page.chosen = value
            onDeselected: page.chosen = undefined
        }
        OptionChips {
            width: 350
            value: 2
            enabled: false
            options: page.listed(
                ["Wrong reading", "뜻이 달라요", "Wrong example", "기타", "木漏れ日"]
            )
        }
    }
}

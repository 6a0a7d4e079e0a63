import QtQuick
import Quelta.Gallery

GalleryPage {
    Sample {
        title: "Fields"
        QueltaField { width: 350; placeholderText: Tr.words.searchPlaceholder }
        QueltaField { width: 350; text: "木漏れ日"; focus: true }
        QueltaField {
            width: 350
            filled: true
            iconName: "search"
            placeholderText: Tr.words.searchPlaceholder
        }
        QueltaField {
            width: 350
            filled: true
            text: "曖昧"
            QueltaButton {
                kind: QueltaButton.GhostCompact
                text: Tr.common.close
                icon.name: "x"
                icon.color: Theme.mutedForeground
            }
        }
        QueltaField { width: 350; enabled: false; text: "minji@example.com" }
        QueltaField {
            width: 350
            placeholderText: "A hint that is much longer than the field it stands in, and so it ends early"
        }
    }
    Sample {
        title: "Fields with a name and a message"
        AuthTextField { width: 350; label: Tr.auth.email; hint: "name@example.com" }
        AuthTextField {
            width: 350
            label: Tr.auth.password
            text: "kotoba42"
            obscured: true
            toggleable: true
            sensitiveInput: true
        }
        AuthTextField {
            width: 350
            label: Tr.auth.email
            text: "minji@"
            message: Tr.auth.emailTaken
            messageIsError: true
        }
        AuthTextField { width: 350; label: Tr.auth.password; message: Tr.auth.passwordRule }
    }
    Sample {
        title: "Texts of several lines"
        QueltaTextArea { width: 350; hint: Tr.feedback.placeholder; maximumLength: 2000 }
        QueltaTextArea {
            width: 350
            hint: Tr.feedback.placeholder
            text: "木漏れ日の読み方が違うと思います。\n'나뭇잎 사이로 비치는 햇살'이 더 자연스러워요."
        }
        QueltaTextArea {
            width: 350
            text: "One\nTwo\nThree\nFour\nFive\nSix"
            maximumLength: 30
            focus: true
        }
        QueltaTextArea { width: 350; text: "曖昧"; enabled: false; maximumLength: 2000 }
    }
    Sample {
        title: "Check boxes"
        AuthCheckboxRow { text: Tr.auth.rememberEmail; checked: true }
        AuthCheckboxRow { text: Tr.auth.rememberEmail; partial: true }
        AuthCheckboxRow { text: Tr.auth.rememberEmail }
        AuthCheckboxRow { text: Tr.auth.rememberEmail; checked: true; enabled: false }
    }
    Sample {
        title: "Level"
        JlptSelector { width: 350; level: 4; keyPrefix: "gallery" }
    }
    Sample {
        title: "Tags"
        TagInput {
            width: 350
            hint: Tr.wordForm.tagsPlaceholder
            onEdited: chosen => tags = chosen
        }
        TagInput {
            width: 350
            hint: Tr.wordForm.tagsPlaceholder
            tags: ["JLPT", "여행", "木漏れ日"]
            onEdited: chosen => tags = chosen
        }
        TagInput {
            width: 350
            tags: ["a tag that says so much that it has no room in the box", "verbs"]
            maximum: 2
            onEdited: chosen => tags = chosen
        }
        TagInput {
            width: 350
            tags: ["여행", "음식", "학교", "일본 드라마", "business", "travel", "food"]
            onEdited: chosen => tags = chosen
        }
    }
    Sample {
        title: "Fields to choose in"
        PickerField {
            width: 350
            text: Tr.wordForm.jlptLevel
            current: 3
            options: [{ value: 3, label: "N3" }, { value: 2, label: "N2" }]
            onPicked: value => current = value
        }
        PickerField {
            width: 350
            text: Tr.wordForm.selectWordbooks
            hint: Tr.wordForm.selectWordbooksPlaceholder
            icon.name: "library-big"
            ringed: true
        }
        PickerField {
            width: 350
            text: Tr.wordForm.selectWordbooks
            value: "A wordbook whose name is much longer than the field"
            enabled: false
        }
        FilterField { text: "N3 + 2" }
        FilterField { text: "N3 + 2"; ringed: true }
    }
    Sample {
        title: "Time of day"
        TimeField {
            width: 350
            text: Tr.settings.quiz.dayStart
            hour: 7
            minute: 5
            onPicked: (h, m) => { hour = h; minute = m }
        }
        TimeField { width: 350; hour: 23; minute: 59; ringed: true }
    }
}

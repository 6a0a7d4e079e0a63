pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Survey

QueltaPage {
    id: page
    required property SurveyForm model
    readonly property surveyFormState survey: model.state
    readonly property var features: [       // in the order of SurveyForm.Feature
        { label: Tr.survey.featWordsWordbooks, description: Tr.survey.featWordsWordbooksDesc },
        { label: Tr.survey.featQuiz, description: Tr.survey.featQuizDesc },
        { label: Tr.survey.featAssistant, description: Tr.survey.featAssistantDesc },
        { label: Tr.survey.featDictionary, description: Tr.survey.featDictionaryDesc },
        { label: Tr.survey.featTtsWriting, description: Tr.survey.featTtsWritingDesc }
    ]
    readonly property list<string> intents: [
        Tr.survey.intentYes, Tr.survey.intentMaybe, Tr.survey.intentNo
    ]
    readonly property list<string> prices: [
        Tr.survey.priceFree, Tr.survey.priceLt2500, Tr.survey.priceLt5000, Tr.survey.priceLt7000,
        Tr.survey.priceGte7000
    ]

    component Heading: Paragraph {
        bottomPadding: 10
        font: Theme.titleSmall
        Accessible.role: Accessible.Heading
    }
    component FreeText: Column {
        property alias heading: title.text
        property alias hint: area.hint
        property alias text: area.text
        property alias key: area.objectName
        width: parent ? parent.width : implicitWidth
        Heading { id: title }
        QueltaTextArea {
            id: area
            enabled: !page.model.busy
            minimumLines: 2
            maximumLines: 4
            maximumLength: 2000
        }
    }
    component Choice: Column {
        id: choice
        property int question
        property alias heading: title.text
        property alias key: chips.objectName
        property list<string> answers
        width: parent ? parent.width : implicitWidth
        Heading { id: title }
        OptionChips {
            id: chips
            enabled: !page.model.busy
            options: Array.from(choice.answers, (label, value) => ({
                value, label, key: objectName + "-" + value
            }))
            value: page.survey.choices[choice.question]
            onPicked: value => page.model.choose(choice.question, value)
            canDeselect: true
            onDeselected: page.model.choose(choice.question, value)
        }
    }

    title: Tr.survey.title
    readonly property bool begun: Array.from(survey.ratings).some(rating => rating > 0)
        || Array.from(survey.choices).some(answer => answer >= 0)
        || (pain.text + wishes.text + comment.text).trim()
    LeaveConfirmation { when: page.begun; saving: page.model.busy }
    ScrollColumn {
        anchors.fill: parent
        enabled: !page.model.busy
        focus: true
        measure: Theme.forText(520)
        topPadding: 4
        bottomPadding: 32
        spacing: 28

        Paragraph {
            leading: 1.5
            text: page.survey.milestone === 30 ? Tr.survey.intro30
                : page.survey.milestone === 7 ? Tr.survey.intro7
                : Tr.survey.intro3
            font: Theme.bodyLarge
        }
        Column {
            width: parent.width
            spacing: 4
            SectionOverline { text: Tr.survey.satisfactionHeading }
            Paragraph { leading: 1.5; text: Tr.survey.satisfactionHint }
            Paragraph {
                leading: 1.4
                text: Tr.survey.ratingHint + " · " + Tr.survey.notUsed
                font: Theme.labelLarge
                color: Theme.mutedForeground
            }
        }
        Repeater {
            model: page.survey.features
            RatingRow {
                required property int modelData
                enabled: !page.model.busy
                label: page.features[modelData].label
                description: page.features[modelData].description
                rating: page.survey.ratings[modelData]
                onRated: rating => page.model.rate(modelData, rating)
            }
        }
        FreeText {
            id: pain
            key: "survey-pain-input"
            heading: Tr.survey.painHeading
            hint: Tr.survey.painPlaceholder
        }
        FreeText {
            id: wishes
            visible: page.survey.asksForWishes
            key: "survey-feature-input"
            heading: Tr.survey.featureHeading
            hint: Tr.survey.featurePlaceholder
        }
        FreeText {
            id: comment
            key: "survey-comment-input"
            heading: Tr.survey.commentHeading
            hint: Tr.survey.commentPlaceholder
        }
        Choice {
            visible: page.survey.asksForPurchase
            question: SurveyForm.Purchase
            key: "survey-purchase-intent"
            heading: Tr.survey.purchaseHeading
            answers: page.intents
        }
        Choice {
            visible: page.survey.asksForPrice
            question: SurveyForm.Price
            key: "survey-price-bucket"
            heading: Tr.survey.priceHeading
            answers: page.prices
        }
        Choice {
            visible: page.survey.asksForPrice
            question: SurveyForm.Price499
            key: "survey-price-499"
            heading: Tr.survey.price499Heading
            answers: page.intents
        }
        QueltaButton {
            objectName: "survey-submit"
            width: parent.width
            text: Tr.survey.submit
            busy: page.model.busy
            onClicked: page.model.submit(pain.text, wishes.text, comment.text)
        }
    }
}

import QtQuick
import Quelta.Writing
import Quelta.Gallery

GalleryPage {
    SampleInk { id: sample }
    component Stage: Rectangle {
        width: 712
        height: 820
        color: Theme.surface
        clip: true
    }
    Sample {
        title: "Writing practice"
        Stage {
            WritingPracticeSheet {
                anchors.fill: parent
                term: "木"
                reading: "き"
                Component.onCompleted: sample.write(ink, Qt.point(299, 222))
            }
        }
        Stage {
            height: 620
            WritingPracticeSheet {
                anchors.fill: parent
                term: "勉強する"
                reading: "べんきょうする"
            }
        }
        WritingPracticeButton { term: "木"; reading: "き" }
        WritingPracticeButton { term: "木"; reading: "き"; kind: QueltaButton.FramedIcon }
    }
    Sample {
        title: "Before handwriting can be read"
        HandwritingModelGate { width: 228 }
        HandwritingModelGate { width: 228; phase: HandwritingDownload.Downloading }
        HandwritingModelGate { width: 228; phase: HandwritingDownload.Failed }
    }
}

import QtQuick
import Quelta.Gallery

GalleryPage {
    Sample {
        title: "Badges"
        QueltaBadge { text: Tr.feedbackHistory.complete }
        QueltaBadge { text: Tr.feedbackHistory.pending }
        LeechBadge { }
        Tag { text: "N3" }
        Tag { text: Tr.scan.matchVariant; ink: Theme.accent }
        Tag { text: "3"; iconName: "flame"; ink: Theme.success }
        Pill { iconName: "clock"; text: "9" }
        Pill { iconName: "clock"; text: "10" }
        Pill { iconName: "flame"; text: "12"; stressed: true }
    }
    Sample {
        title: "Marks"
        MarkChip { text: "四" }
        MarkChip { iconName: "sparkles" }
        LeechMark { }
        LeechMark { size: 20 }
    }
    Sample {
        title: "Avatars"
        QueltaAvatar { nickname: "민지"; email: "minji@example.com" }
        QueltaAvatar { email: "minji@example.com" }
        QueltaAvatar { }
        QueltaAvatar { nickname: "👩‍👩‍👧‍👦 family" }
        QueltaAvatar { nickname: "Jun"; avatarUrl: "/avatars/photo" }
        QueltaAvatar { nickname: "Jun"; avatarUrl: "/avatars/lost" }
        QueltaAvatar {
            nickname: "Jun"
            avatarUrl: "/avatars/photo"
            size: 96
            enabled: true
            Camera { }
        }
        QueltaAvatar { nickname: "Jun"; size: 96; enabled: true; Camera { } }
        QueltaAvatar { nickname: "Jun"; size: 96; enabled: true; ringed: true; tint: 0.1 }
        component Camera: Rectangle {
            width: 28; height: 28; radius: 14
            color: Theme.cardSurface
            border { width: 1; color: Theme.outline }
            Icon { anchors.centerIn: parent; name: "image-plus"; size: 16 }
        }
    }
}

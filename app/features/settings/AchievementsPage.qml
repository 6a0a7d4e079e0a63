pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings

QueltaPage {
    id: page
    required property AchievementsList model
    readonly property var kinds: [
        { label: Tr.achievements.categorySpecial, icon: "party-popper" },
        { label: Tr.achievements.categoryMilestone, icon: "award" },
        { label: Tr.achievements.categoryStreak, icon: "flame" },
        { label: Tr.achievements.categoryVolume, icon: "rotate-ccw" },
        { label: Tr.achievements.categoryAccuracy, icon: "gauge" }
    ]

    title: Tr.achievements.title
    AsyncView {
        anchors.fill: parent
        of: page.model
        changesElsewhere: true
        skeleton: Skeleton {
            width: Math.min(parent.width, Theme.measure) - 40
            anchors.horizontalCenter: parent.horizontalCenter
            Column {
                y: 8
                width: parent.width
                spacing: 28
                SkeletonBone { height: 104; radius: 12 }
                Repeater {
                    model: [1, 7]      // number of skeleton cards per group
                    Column {
                        id: shape
                        required property int modelData
                        width: parent.width
                        spacing: 10
                        SkeletonBone { height: 14; width: 72 }
                        Flow {
                            width: parent.width
                            spacing: 12
                            Repeater {
                                model: shape.modelData
                                SkeletonBone {
                                    height: 84
                                    width: (shape.width - 12) / 2
                                    radius: 12
                                }
                            }
                        }
                    }
                }
            }
        }
        ScrollColumn {
            anchors.fill: parent
            focus: true
            topPadding: 8
            bottomPadding: 32
            spacing: 28

            Rectangle {
                width: parent.width
                height: 104
                radius: 12
                color: Theme.fade(Theme.accent, Theme.dark ? 0.12 : 0.08)
                Row {
                    anchors.centerIn: parent
                    spacing: 16
                    Icon {
                        anchors.verticalCenter: parent.verticalCenter
                        name: "trophy"
                        size: 40
                        color: Theme.accent
                    }
                    Label {
                        objectName: "achievements-hero-count"
                        anchors.verticalCenter: parent.verticalCenter
                        text: page.model.state.unlocked + " / " + page.model.state.total
                        font: Theme.face(32, 700, -0.5)
                    }
                }
            }
            Repeater {
                model: page.model.state.groups
                Column {
                    id: group
                    required property achievementGroup modelData
                    required property int index
                    width: parent.width
                    spacing: 10
                    SectionOverline { text: page.kinds[group.index].label }
                    Flow {
                        width: parent.width
                        spacing: 12
                        Repeater {
                            model: group.modelData.rows
                            AchievementCard {
                                required property achievementRow modelData
                                width: (group.width - 12) / 2
                                achievement: modelData
                                iconName: modelData.id.startsWith("daily_goal_streak_")
                                    ? "trophy"
                                    : page.kinds[group.index].icon
                            }
                        }
                    }
                }
            }
        }
    }
}

pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Assistant

/// A reply with sources, state and actions.
Column {
    id: answer
    required property transcriptRow row
    required property AssistantScreen screen
    property bool newest: false
    readonly property assistantState state: screen.conversation.state
    readonly property bool streaming: row.status === ReplyStatus.Streaming
    property bool awaited: false
    onStreamingChanged: if (!streaming) awaited = true
    onVisibleChanged: if (!visible) awaited = false     // the failure was said already
    readonly property bool failed: row.status === ReplyStatus.Failed
    readonly property bool finished: row.status === ReplyStatus.Complete
        || row.status === ReplyStatus.Truncated
    readonly property bool says: row.text.trim() && (!failed || row.engine)
    readonly property bool waits: streaming
        && (newest && state.stage !== AssistantStage.None || !says)
    /// For screen readers.
    readonly property string spoken: streaming ? stage.label : Array.of(
        says ? reply.spoken : "", (notice.made as ReplyFailureNotice)?.title
    ).filter(part => part).join("\n")
    signal chosen(int action)

    Rectangle {
        id: bubble
        width: Math.min(parent.width, 640)
        height: content.height + 32
        radius: 12
        color: Theme.subtleFill
        Column {
            id: content
            x: 20
            y: 16
            width: parent.width - 40
            Reply {
                id: reply
                visible: answer.says
                width: parent.width
                margin: content.x
                text: answer.says ? answer.row.text : ""
                growing: answer.streaming
                library: answer.screen.readings
                complete: answer.row.status === ReplyStatus.Complete
                sources: answer.row.webSources
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: answer.newest && answer.state.awaitedElsewhere
                Paragraph {
                    topPadding: 12
                    text: Tr.aiActions.awaitedElsewhere
                    font: Theme.bodySmall
                    color: Theme.mutedForeground
                }
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: answer.finished && answer.row.dictionaryEvidence.length
                DictionarySources {
                    topPadding: 20
                    entries: answer.row.dictionaryEvidence
                    onOpened: entry => answer.screen.showEntry(entry)
                }
            }
            LazyLoader {
                width: parent.width
                fills: false
                needed: answer.finished && answer.row.webSearch
                WebSources {
                    topPadding: 20
                    commons: answer.screen.commons
                    sources: answer.row.webSources
                    text: answer.row.whole
                }
            }
            // reserves space until the reply ends, so that nothing moves when the stage appears or
            // disappears
            Item {
                visible: answer.streaming
                width: parent.width
                height: (answer.says ? 12 : 0) + stage.height
                StageLine {
                    id: stage
                    y: answer.says ? 12 : 0
                    width: parent.width
                    opacity: answer.waits ? 1 : 0
                    stage: answer.newest ? answer.state.stage : AssistantStage.Thinking
                    startedAt: answer.newest ? answer.state.startedAt.local : null
                    slow: answer.newest && answer.state.slow
                }
            }
            LazyLoader {
                id: notice
                width: parent.width
                fills: false
                needed: !answer.streaming && answer.row.status !== ReplyStatus.Complete
                ReplyFailureNotice {
                    topPadding: answer.says ? 16 : 0
                    fresh: answer.awaited
                    offersActions: answer.newest
                        && !answer.state.streaming
                        && !answer.state.running
                        && !answer.state.changes.length
                        && !answer.state.awaitedElsewhere
                    failure: ReplyFailure {
                        reply: answer.row
                        setup: answer.screen.setup.state
                        stoppedEarly: answer.row.proposed
                        korean: Tr.korean
                    }
                    onChosen: action => answer.chosen(action)
                }
            }
        }
    }
    // same height as the stage line it replaces
    ReplyActions {
        visible: !answer.streaming && !answer.failed && answer.row.whole.trim()
        row: answer.row
        feedback: answer.screen.feedback
        reply: reply
    }
}

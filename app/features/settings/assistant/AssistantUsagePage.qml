pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Settings.Assistant

/// Usage statistics of the assistant.
QueltaPage {
    id: page
    required property AssistantUsage model
    readonly property assistantUsageState state: model.state
    readonly property aiUsage usage: state.usage

    function tokens(total: real, reports: real): string {
        const expected = Math.max(usage.requestCount, usage.inferenceCount)
        if (!reports && total) return Tr.aiStats.partialTokens(total)
        if (!expected) return "0"
        if (!reports) return Tr.aiStats.unreportedTokens
        return reports >= expected ? total : Tr.aiStats.partialTokens(total)
    }

    component Hint: Paragraph { leading: 1.5; font: Theme.bodySmall; color: Theme.mutedForeground }

    title: Tr.aiStats.title
    ScrollColumn {
        anchors.fill: parent
        focus: true
        topPadding: 8
        bottomPadding: 32
        SectionOverline { text: Tr.aiStats.modelSection }
        Gap { height: 8 }
        OptionChips {
            objectName: "ai-stats-model-select"
            value: page.state.model
            options: [
                { value: "", label: Tr.aiStats.allModels, key: "ai-stats-model-all" },
                ...Array.from(page.state.models, model => ({
                    value: model,
                    label: model === page.model.unassignedModel ? Tr.aiStats.legacyModel : model,
                    key: "ai-stats-model-" + model
                }))
            ]
            onPicked: model => page.model.show(model)
        }
        Gap { height: 12 }
        Hint { text: Tr.aiStats.usageUnitsHint }
        Hint {
            objectName: "ai-stats-legacy-hint"
            visible: page.state.partial
            topPadding: 8
            text: Tr.aiStats.legacyHint
        }
        Hint {
            objectName: "ai-stats-empty"
            visible: !page.state.any
            topPadding: 8
            text: Tr.aiStats.noUsage
        }
        Gap { height: 24 }
        SectionOverline { text: Tr.aiStats.usageSection }
        Gap { height: 8 }
        StatGrid {
            Stat {
                objectName: "ai-stats-messages-sent"
                icon: "message-square"
                value: page.usage.messagesSent
                label: Tr.aiStats.messagesSent
            }
            Stat {
                objectName: "ai-stats-request-count"
                icon: "send"
                value: page.state.partial
                    ? Tr.aiStats.partialTokens(page.usage.requestCount)
                    : page.usage.requestCount
                label: Tr.aiStats.requestCount
            }
            Stat {
                objectName: "ai-stats-inference-count"
                icon: "circle-check"
                value: page.usage.inferenceCount
                label: Tr.aiStats.inferenceCount
            }
            Stat {
                objectName: "ai-stats-avg-latency"
                icon: "clock"
                value: Tr.aiStats.latencySeconds((page.state.avgInferenceMs / 1000).toFixed(1))
                label: Tr.aiStats.avgLatencyMs
            }
            Stat {
                objectName: "ai-stats-output-tokens"
                icon: "pen-line"
                value: page.tokens(page.usage.outputTokens, page.usage.outputTokenReports)
                label: Tr.aiStats.outputTokens
            }
            Stat {
                objectName: "ai-stats-input-tokens"
                icon: "text-select"
                value: page.tokens(page.usage.inputTokens, page.usage.inputTokenReports)
                label: Tr.aiStats.inputTokens
            }
            Stat {
                objectName: "ai-stats-cache-read-tokens"
                icon: "history"
                value: page.tokens(page.usage.cachedInputTokens, page.usage.cachedInputTokenReports)
                label: Tr.aiStats.cachedInputTokens
            }
            Stat {
                objectName: "ai-stats-cache-write-tokens"
                icon: "download"
                value: page.tokens(
                    page.usage.cacheWriteInputTokens, page.usage.cacheWriteInputTokenReports
                )
                label: Tr.aiStats.cacheWriteInputTokens
            }
            Stat {
                objectName: "ai-stats-reasoning-tokens"
                icon: "sparkles"
                value: page.tokens(
                    page.usage.reasoningOutputTokens, page.usage.reasoningOutputTokenReports
                )
                label: Tr.aiStats.reasoningOutputTokens
            }
        }
        Gap { height: 24 }
        SectionOverline { text: Tr.aiStats.healthSection }
        Gap { height: 8 }
        StatGrid {
            Stat {
                objectName: "ai-stats-error-count"
                icon: "circle-alert"
                ink: Theme.error
                value: page.usage.errorCount
                label: Tr.aiStats.errorCount
            }
            Stat {
                objectName: "ai-stats-cancelled-count"
                icon: "ban"
                ink: Theme.mutedForeground
                value: page.usage.cancelledCount
                label: Tr.aiStats.cancelledCount
            }
        }
        Gap { height: 24 }
        SectionOverline { text: Tr.aiStats.toolSection }
        Gap { height: 4 }
        Hint {
            objectName: "ai-stats-no-tool-calls"
            visible: !page.state.tools.length
            topPadding: 4
            text: Tr.aiStats.noToolCalls
        }
        Repeater {
            model: page.state.tools
            Item {
                id: tool
                required property toolUsage modelData
                required property int index
                objectName: "ai-stats-tool-" + modelData.name
                width: parent?.width ?? 0
                height: Theme.forText(44)
                Divider { visible: tool.index }
                Label {
                    width: parent.width - count.width - 8
                    anchors.verticalCenter: parent.verticalCenter
                    elide: Text.ElideRight
                    text: tool.modelData.name
                    color: Theme.mutedForeground
                }
                Row {
                    id: count
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    Label { text: tool.modelData.calls; font: Theme.face(14, 600, 0) }
                    Label {
                        visible: tool.modelData.failures
                        text: " (-" + tool.modelData.failures + ")"
                        font: Theme.face(14, 600, 0)
                        color: Theme.error
                    }
                }
            }
        }
        Gap { height: 16 }
        Hint { objectName: "ai-stats-privacy-hint"; text: Tr.aiStats.uploadedHint }
    }
}

pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Progress

/// Axes of a chart by day. Hovering a day or selecting it with the arrow keys shows its values.
FocusScope {
    id: chart
    property list<statsDay> days
    property var figures: []               // tooltip text of each day
    property real step: 25                 // between the horizontal lines
    property int steps: 4
    property string unit
    property real margin: 0                // above and below the outer lines
    default property alias content: plot.data

    readonly property real pitch: plot.width / Math.max(1, days.length)
    readonly property int labelStep: Math.max(1, Math.ceil(days.length / 5))
    readonly property font small: Theme.face(11, 500, 0)
    property int lit: -1
    property real highest: 0               // top of the visible area, when scrolled
    onDaysChanged: lit = -1

    function show(day: int): void {
        lit = Math.max(0, Math.min(day, days.length - 1))
        let view = parent
        while (view && !(view instanceof Flickable)) view = view.parent
        highest = view ? mapFromItem(view, 0, 0).y : 0
    }
    width: parent ? parent.width : implicitWidth
    implicitHeight: 8 + 164 + 8 + widest.height
    activeFocusOnTab: true
    onActiveFocusChanged: lit = -1
    Keys.onLeftPressed: show(lit < 0 ? days.length - 1 : lit - 1)
    Keys.onRightPressed: show(lit < 0 ? 0 : lit + 1)
    Keys.onEscapePressed: event => { event.accepted = lit >= 0; lit = -1 }
    Accessible.role: Accessible.Chart

    Announcement { text: chart.activeFocus ? words.text : "" }

    // equal width in all charts, so that the days are aligned
    TextMetrics { id: widest; font: chart.small; text: "100%" }
    Repeater {
        model: chart.steps + 1
        Item {
            id: line
            required property int index
            y: plot.y
                + Math.round(
                    plot.height
                        - chart.margin
                        - (plot.height - 2 * chart.margin) * index / chart.steps
                )
            width: chart.width
            Divider {
                x: plot.x
                y: -1
                width: plot.width
                color: line.index ? Theme.outline : Theme.outlineVariant
            }
            Label {
                width: plot.x - 8
                y: -Math.round(height / 2)
                horizontalAlignment: Text.AlignRight
                text: line.index * chart.step + chart.unit
                font: chart.small
                color: Theme.mutedForeground
            }
        }
    }
    Rectangle {
        id: band
        visible: chart.lit >= 0
        x: plot.x + (chart.lit + 0.5) * chart.pitch - width / 2
        y: plot.y
        width: Math.min(chart.pitch, 48)
        height: plot.height
        color: Theme.ink
        opacity: 0.06
    }
    Item {
        id: plot
        x: Math.ceil(widest.advanceWidth) + 8
        y: 8
        width: parent.width - x
        height: 164
        HoverHandler {
            // not where the pointer rests, while the arrow keys select another day
            readonly property point place: point.scenePosition
            onPlaceChanged: if (hovered) chart.show(Math.floor(point.position.x / chart.pitch))
            onHoveredChanged: if (!hovered) chart.lit = -1
        }
        FocusRing { visible: chart.activeFocus && chart.lit < 0 }
    }
    Repeater {
        model: chart.days.length
        Label {
            id: date
            required property int index
            readonly property int after: chart.days.length - 1 - index
            // the last day is always labelled; the previous label is hidden if they would overlap
            visible: after === 0
                || index % chart.labelStep === 0 && after * chart.pitch >= widest.advanceWidth + 12
            x: Math.round(
                Math.min(chart.width - width, plot.x + chart.pitch * (index + 0.5) - width / 2)
            )
            y: plot.y + plot.height + 8
            text: chart.days[index]?.date ?? ""
            font: chart.small
            color: Theme.mutedForeground
        }
    }
    Rectangle {        // next to the day, without covering its values
        id: tip
        objectName: "stats-tip"
        readonly property alias text: words.text
        readonly property bool fits: band.x + band.width + 6 + width <= chart.width
        visible: chart.lit >= 0
        x: Math.round(fits ? band.x + band.width + 6 : band.x - 6 - width)
        y: Math.max(plot.y, Math.min(chart.highest + 8, plot.y + plot.height - height))
        width: words.width + 24
        height: words.height + 16
        radius: 8
        color: Theme.cardSurface
        border { width: 1; color: Theme.outline }
        Shadow { radius: 8; blur: 12; strength: 0.12 }
        Label {
            id: words
            x: 12
            y: 8
            horizontalAlignment: Text.AlignHCenter
            leading: 1.4
            text: tip.visible ? chart.days[chart.lit].date + "\n" + chart.figures[chart.lit] : ""
            font: Theme.labelLarge
        }
    }
}

pragma Singleton
import QtQuick
import Quelta.Kit

/// Colours, fonts, durations and widths. No other file defines any.
QtObject {
    readonly property bool dark: Appearance.dark

    // text on a colour uses the `on…` colour
    readonly property color primary: "#3D5A80"
    readonly property color primaryInk: "#FFFFFF"
    readonly property color secondary: dark ? "#1E1E1E" : "#F5F5F5"
    readonly property color secondaryInk: dark ? "#F5F5F5" : "#0A0A0A"
    readonly property color error: dark ? "#F87171" : "#EF4444"
    readonly property color errorInk: dark ? "#0A0A0A" : "#FFFFFF"
    readonly property color surface: dark ? "#0A0A0A" : "#FFFFFF"
    readonly property color ink: dark ? "#F5F5F5" : "#0A0A0A"
    readonly property color outline: dark ? "#2A2A2A" : "#E5E5E5"
    readonly property color outlineVariant: dark ? "#4A4A4A" : "#D0D0D0"

    readonly property color cardSurface: dark ? "#141414" : "#FFFFFF"
    readonly property color subtleFill: dark ? "#1E1E1E" : "#F5F5F5"
    readonly property color mutedForeground: dark ? "#999999" : "#6B6B6B"
    readonly property color strongBorder: dark ? "#4A4A4A" : "#D0D0D0"
    readonly property color accent: dark ? "#8BA4BD" : "#3D5A80"
    readonly property color success: "#22C55E"
    readonly property color warning: "#F59E0B"
    readonly property color scrim: dark ? "#99000000" : "#520A0A0A"    // behind dialogs and sheets

    readonly property list<color> chartPalette: ["#7089A4", "#007BAD", "#339A83", "#D5753A"]
    // again, hard, good, easy
    readonly property list<color> ratingPalette: ["#C65954", "#D18E46", "#287AA3", "#40A47E"]
    // new words, reviews
    readonly property list<color> activityPalette: ["#2C94B0", "#386695"]

    function fade(colour: color, opacity: real): color {
        return Qt.rgba(colour.r, colour.g, colour.b, colour.a * opacity)
    }
    function over(above: color, opacity: real, below: color): color {
        return Qt.tint(below, fade(above, opacity))
    }

    /// The `renderType` of a text that may be long. Qt's native rendering copies all glyphs for
    /// each new one: hundreds of new kanji at once would take seconds, and more than a gigabyte.
    function renderingOf(length: int): int {
        return length > 500 ? Text.QtRendering : Text.NativeRendering
    }
    /// A width or height that must hold text, and so grows with it.
    function forText(size: real): real {
        return Math.round(size * Math.max(1, Appearance.textScale))
    }
    /// Whether a card is too low to have its question above the answer, and not beside it.
    function isLow(height: real): bool { return height < 400 * Appearance.textScale }
    function face(size: real, weight: int, spacing: real): font {
        return Qt.font({
            family: "Quelta Gothic",
            pixelSize: Math.round(size * Appearance.textScale),
            weight: weight,
            letterSpacing: spacing || 0
        })
    }
    /// For a word that should fit on one line: smaller for a long one, down to `least` pixels. Only
    /// then it wraps.
    function wordFace(word: string, width: real, least: real, most: real): font {
        const fitting = Math.floor(width / Math.max(1, word.length))
        const size = Math.max(least, Math.min(most * Appearance.textScale, fitting))
        return face(size / Appearance.textScale, 500, 0)
    }
    readonly property font headlineLarge: face(28, 700, -0.5)
    readonly property font headlineSmall: face(24, 700, 0)
    readonly property font titleLarge: face(20, 600, 0)
    readonly property font titleMedium: face(18, 600, 0)
    readonly property font titleSmall: face(16, 600, 0)
    readonly property font bodyLarge: face(15, 400, 0)
    readonly property font bodyMedium: face(14, 400, 0)
    readonly property font bodySmall: face(13, 500, 0)
    readonly property font labelLarge: face(12, 500, 0)
    readonly property font labelMedium: face(11, 600, 2)
    readonly property font labelSmall: face(10, 500, 0)
    readonly property font button: face(15, 700, 0)

    // maximum width of the content, with margins of 20
    readonly property int measure: forText(760)

    readonly property int quick: time(120)     // hover, press
    readonly property int appear: time(150)    // dialogs
    readonly property int normal: time(200)    // expanding and resizing
    function time(wanted: int): int { return Appearance.reducedMotion ? 0 : wanted }
}

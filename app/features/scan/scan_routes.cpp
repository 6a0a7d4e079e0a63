/*
 * Builds the routes for scanning an image or text and for editing the words found. The first two
 * hand what they were passed to a new ScanViewModel; the third borrows the ScanViewModel of the
 * page that opened it.
 */
#include "routes.h"
#include "scan_edit.h"

/// The scan whose words are edited, passed on by its page.
static ScanViewModel *choiceAt(const Location &at) {
    auto *scan = at.extra.value<ScanViewModel *>();
    return scan && !scan->selectedWords().isEmpty() ? scan : nullptr;
}

static Route scanOf(ScanEntryMode::Value mode, const QString &path) {
    return {path, "Scan/ScanPage", [mode](App &app, const Location &at) -> PageModel {
                return std::make_unique<ScanViewModel>(
                    *app.session, *app.platform.host, mode, at.extra);
            }};
}

RouteTable scanRoutes() {
    return {
        scanOf(ScanEntryMode::Image, "/words/scan"),
        scanOf(ScanEntryMode::Text, "/words/scan-text"),
        {"/words/scan/edit", "Scan/ScanEditPage",
            [](App &app, const Location &at) -> PageModel {
                // Dereferencing relies on the redirect below, which leads to the words when no
                // scan with selected words was passed.
                return std::make_unique<ScanEdit>(*app.session, *choiceAt(at));
            },
            Page::Tab, [](const Location &at) { return choiceAt(at) ? QString() : "/words"; },
            "/words"},
    };
}

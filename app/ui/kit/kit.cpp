#include "kit.h"
#include "interface_font.h"
#include "native/held_key_filter.h"
#include "native/system_appearance.h"
#include "picture_providers.h"
#include "accessible_events.h"
#include "accessible_items.h"

Kit::Kit(AppEngine &engine) {
    useInterfaceFont();
    QAccessible::installFactory(&makeAccessible);
    // once, since each tour has a kit, too
    [[maybe_unused]] static const auto before =
        QAccessible::installUpdateHandler(&tellScreenReader);
    if (QGuiApplication::platformName() == "xcb") new HeldKeyFilter(&engine);
    engine.provide(appearance);
    engine.provide(notices);
    engine.provide(tourAnchors);
    engine.provide(inputModality);
    engine.provide(stalePressFilter);
    engine.addImageProvider("drawing", new DrawingProvider);
    engine.addImageProvider("shadow", new ShadowProvider);
}

void Kit::follow(const SystemAppearance &desktop) {
    const auto take = [this, &desktop] {
        appearance.setSystem({.dark = desktop.dark(),
            .reducedMotion = desktop.reducedMotion(),
            .textScale = desktop.textScale()});
    };
    take();
    QObject::connect(&desktop, &SystemAppearance::changed, &appearance, take);
}

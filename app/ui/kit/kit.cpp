#include "kit.h"
#include "interface_font.h"
#include "picture_providers.h"

Kit::Kit(AppEngine &engine) {
    useInterfaceFont();
    engine.provide(appearance);
    engine.provide(notices);
    engine.provide(tourAnchors);
    engine.provide(lastInput);
    engine.addImageProvider("drawing", new DrawingProvider);
    engine.addImageProvider("shadow", new ShadowProvider);
}

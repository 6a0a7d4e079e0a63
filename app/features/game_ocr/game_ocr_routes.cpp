/*
 * Declares the game text page, whose screen takes the location's extra as the term to look up, and
 * a path above it.
 */
#include "game_ocr_screen.h"
#include "routes.h"

RouteTable gameOcrRoutes() {
    return {
        {"/game-ocr", "GameOcr/GameOcrPage",
            [](App &app, const Location &at) -> PageModel {
                return std::make_unique<GameOcrScreen>(*app.session, at.extra.toString());
            }},
        {"/words/game-ocr", {}, {}, Page::Above,
            [](const Location &) { return QString("/game-ocr"); }},
    };
}

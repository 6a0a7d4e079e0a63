/*
 * Opens the survey page for the milestone in the address. A part that isn't an integer, such as
 * "abc", falls back to milestone 3.
 */
#include "routes.h"
#include "survey_form.h"

RouteTable surveyRoutes() {
    return {
        {"/settings/survey/:milestone", "Survey/SurveyPage",
            [](App &app, const Location &at) -> PageModel {
                bool number = false;
                const int milestone = at["milestone"].toInt(&number);
                return std::make_unique<SurveyForm>(
                    app.session->service<Surveys>(), app.ui, number ? milestone : 3);
            },
            Page::Above},
    };
}

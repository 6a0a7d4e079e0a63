#include "idiom_browse.h"
#include "routes.h"

RouteTable idiomRoutes() {
    return {
        {"/wordbooks/idioms", "Idioms/IdiomBrowsePage", keptModel<IdiomBrowse>},
    };
}

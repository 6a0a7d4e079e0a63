/*
 * Passes the account and days to SQL scripts through the temporary table learner, since script()
 * takes no values; above 100 days, a second script runs.
 */
#include "devserver/core/sample.h"
#include "devserver/core/content.h"

namespace dev {

void addSampleStudy(Database &data, const Json &account, int days) {
    data.rows("create temp table learner as select :id as id, :days as days",
        {{"id", account}, {"days", days}});
    data.script(builtIn("study.sql"));
    if (days > 100) data.script(builtIn("traces.sql"));
    data.script("drop table learner");
    addWordbooks(data, account);
}

}  // namespace dev

/*
 * Reports on tests with player groups: each method puts its arguments under their field names and
 * makes one Submit call with the id of its event. EventGroup adds the group name and the priority.
 */
#include "analytics/events/AbTestTracking.h"

#include <utility>

namespace Vorsk::Dorvik::Events
{

void AbTestTracking::AbCaseAssigned(Text abtest, std::int64_t version, std::int64_t casenum)
{
    Submit(8, {{"abtest", std::move(abtest)}, {"version", version}, {"casenum", casenum}});
}

// A missing description is still sent, as null, so the event has five fields either way.
void AbTestTracking::AbTestCase(Text abtest, std::int64_t version, std::int64_t casenum, double weight,
                                Text description)
{
    Submit(41, {{"abtest", std::move(abtest)},
                {"version", version},
                {"casenum", casenum},
                {"weight", weight},
                {"description", std::move(description)}});
}

void AbTestTracking::AbTestVersion(Text abtest, std::int64_t version, std::int64_t cases, Text description)
{
    Submit(40, {{"abtest", std::move(abtest)},
                {"version", version},
                {"cases", cases},
                {"description", std::move(description)}});
}

} // namespace Vorsk::Dorvik::Events

#include "state/HighStakes.h"

#include "app/util/Culture.h"

namespace game {

namespace {
constexpr int maxAuditEntries = 200;
}

void AddAuditEntry(HighStakesState& state, const std::string& message) {
    const Time now = platform::UtcClock::now();
    auto& trail = *state.mutable_audit_trail();
    *trail.Add() = fmt::format("{} {} - {}", client::FormatShortDate(now), client::FormatLongTime(now), message);
    if (trail.size() > maxAuditEntries) trail.DeleteSubrange(0, trail.size() - maxAuditEntries);
}

} // namespace game

#include "state/ViewRequirements.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/FeatureHooks.h"

namespace client {

using game::FeatureHooks;

namespace {

const platform::Log viewLog("client.ViewRequirementsManager");

} // namespace

int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement) {
    using namespace game::KnownETs;
    switch (requirement.check_subject_id()) {
    case 0: return FeatureHooks::CountActiveEvents(requirement.check_subject());
    case FeatureDuelJourney: return FeatureHooks::IsDuelJourneyActive();
    case FeatureRewardPass: return FeatureHooks::IsRewardPassActive();
    case FeatureWackyMode: return FeatureHooks::IsWackyModeActive();
    case FeatureProgressionQuest: return FeatureHooks::IsProgressionQuestActive();
    default: return 0;
    }
}

int ViewRequirementsManager::GetCurrentRequirementsValue(const game::Requirement& requirement, platform::Time) const {
    switch (requirement.requirement_type()) {
    case game::RealMatchActiveRequirement: return FeatureHooks::CountMyTurns();
    case game::PracticeMatchActiveRequirement:
        return int(std::ranges::count_if(player.record.practice_matches(), [](const auto& entry) {
            const game::PracticeMatch& match = entry.second;
            return match.has_save_state() && match.status() == "InProgress" && match.is_player_turn();
        }));
    case game::EventActiveRequirement: return GetEventActiveRequirementCurrentValue(requirement);
    default:
        viewLog.Error("Unknown requirement type {}", game::RequirementType_Name(requirement.requirement_type()));
        return 0;
    }
}

} // namespace client

#include "state/ViewRequirements.h"

#include "platform/core/Log.h"

namespace client {

namespace {

const platform::Log logger("client.ViewRequirementsManager");

std::function<int()>& RealMatches() {
    static std::function<int()> count;
    return count;
}

std::map<int, std::function<int(const std::string&)>>& ActiveEvents() {
    static std::map<int, std::function<int(const std::string&)>> answers;
    return answers;
}

} // namespace

void CountRealMatchesWith(std::function<int()> count) { RealMatches() = std::move(count); }

void AnswerEventActive(int featureEtid, std::function<int(const std::string& templateName)> answer) {
    ActiveEvents()[featureEtid] = std::move(answer);
}

int GetEventActiveRequirementCurrentValue(const game::Requirement& requirement) {
    const auto answer = ActiveEvents().find(requirement.check_subject_id());
    return answer == ActiveEvents().end() ? 0 : answer->second(requirement.check_subject());
}

int ViewRequirementsManager::GetCurrentRequirementsValue(const game::Requirement& requirement, platform::Time) const {
    switch (requirement.requirement_type()) {
    case game::RealMatchActiveRequirement: return RealMatches() ? RealMatches()() : 0;
    case game::PracticeMatchActiveRequirement:
        return int(std::ranges::count_if(player.record.practice_matches(), [](const auto& entry) {
            const game::PracticeMatch& match = entry.second;
            return match.has_save_state() && match.status() == "InProgress" && match.is_player_turn();
        }));
    case game::EventActiveRequirement: return GetEventActiveRequirementCurrentValue(requirement);
    default:
        logger.Error("Unknown requirement type {}", game::RequirementType_Name(requirement.requirement_type()));
        return 0;
    }
}

} // namespace client

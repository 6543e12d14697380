#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

using GrantList = google::protobuf::RepeatedPtrField<Grant>;

/// The time is for what is over after so many seconds.
Grant MakeGrant(GrantType type, int subjectId, int amount, int expiringSeconds = 0);

/// What a list of grants has really given: after its requirements, its dice and what the player owned already.
struct GrantResult {
    std::vector<Grant> AllGrants;

    void Add(Grant grant) { AllGrants.push_back(std::move(grant)); }
    /// Amounts of the same resource joined, and everything else behind them.
    std::vector<Grant> Flattened() const;
    /// For commands that tell their caller what they gave.
    GenericGrantsCommandResult ToCommandResult() const;
};

/// Gives a list of rewards in order; each sees what the ones before it have changed.
GrantResult ProcessGrants(LivePlayer& player, const GrantList& grants, Time now, const GrantContext& why);
void ProcessGrant(LivePlayer& player, const Grant& grant, Time now, const GrantContext& why, GrantResult& result);
/// The rewards of a content record; nothing for one that has none.
GrantResult ProcessGrantList(LivePlayer& player, int grantListEtid, Time now, const GrantContext& why);

/// The plain resource grant that a random one has become: its amount is rolled on this stream of the player.
Grant RollAmount(LivePlayer& player, const Grant& grant, const std::string& stream);

/// How one type of grant is given: it changes the player and adds to the result what he got.
using GrantRule = void (*)(LivePlayer& player, const Grant& grant, Time now, const GrantContext& why,
                           GrantResult& result);
/// Lets a feature give its own types, from its registration function. Until then such a grant gives nothing.
void GiveGrant(GrantType type, GrantRule rule);
/// What a grant stands for now, such as today's tile: grants that are the same in any game of the player, at any time.
/// It answers them with themselves.
using GrantMeaning = std::vector<Grant> (*)(const LivePlayer& player, const Grant& grant, Time now);
/// For types whose meaning depends on the moment: it is asked whenever one is given, or promised for later.
void ExplainGrant(GrantType type, GrantMeaning meaning);
/// The types whose feature does not give them yet.
std::vector<GrantType> OpenGrants();

/// What the player gets by a list when it is given now, to be kept until it is. It can be given without conditions.
std::vector<Grant> PromiseGrants(const LivePlayer& player, const GrantList& grants, Time now);

// --- Lists of grants, for screens.
std::vector<Grant> GetRequirementPassingGrants(const LivePlayer& player, const GrantList& grants, Time now);
std::vector<Grant> GetFlattenedAndOtherGrants(std::span<const Grant> grants);
/// Of one type; with an id or a text, only those about it.
std::vector<Grant> FindGrants(const GrantList& grants, GrantType type, int subjectId = 0,
                              const std::string& subject = {});

PlayerCommand CreateRewardGrantsCommand(const std::vector<Grant>& rewards, GrantContextType reason);
void AddGrantCommands(CommandTable& commands);

} // namespace game

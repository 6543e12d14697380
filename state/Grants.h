#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

using GrantList = google::protobuf::RepeatedPtrField<Grant>;

/// Creates a grant. `expiringSeconds` is how long the granted units last; 0 for grants that do not expire.
Grant MakeGrant(GrantType type, int subjectId, int amount, int expiringSeconds = 0);

/// The grants that were actually given, which can differ from the requested grants.
struct GrantResult {
    std::vector<Grant> AllGrants;

    void Add(Grant grant) { AllGrants.push_back(std::move(grant)); }
    /// Merges the grants of each resource into one, followed by all other grants. Grants that expire are merged only if
    /// they last equally long.
    std::vector<Grant> Flattened() const;
    GenericGrantsCommandResult ToCommandResult() const;
};

/// Gives the grants in order. The requirements of each grant are checked after the previous grants have been given.
GrantResult ProcessGrants(LivePlayer& player, const GrantList& grants, Time now, const GrantContext& context);
void ProcessGrant(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context, GrantResult& result);
/// Gives the grants of a content record. Gives nothing if the record has no grant list.
GrantResult ProcessGrantList(LivePlayer& player, int grantListEtid, Time now, const GrantContext& context);

/// Turns a grant with a random amount into one with a fixed amount. `stream` is the name of the player's random stream
/// that decides the amount.
Grant RollAmount(LivePlayer& player, const Grant& grant, const std::string& stream);

/// Function that gives one type of grant. It changes the player and adds what was given to the result.
using GrantRule = void (*)(LivePlayer& player, const Grant& grant, Time now, const GrantContext& context,
                           GrantResult& result);
/// Registers the function that gives grants of this type. Until this call, these grants have no effect.
void RegisterGrant(GrantType type, GrantRule rule);
/// Function that resolves a grant whose contents are not fixed, such as a random tile style. Returns grants with fixed
/// contents, which can be stored and given later.
using GrantResolver = std::vector<Grant> (*)(const LivePlayer& player, const Grant& grant, Time now);
void RegisterGrantResolver(GrantType type, GrantResolver resolver);
/// Returns the types of grants that no feature has registered yet.
std::vector<GrantType> UnregisteredGrants();

/// Returns the grants whose requirements the player meets now, in a form that can be stored and given later.
std::vector<Grant> ResolveGrants(const LivePlayer& player, const GrantList& grants, Time now);

// --- Functions that select grants for display.
std::vector<Grant> GetRequirementPassingGrants(const LivePlayer& player, const GrantList& grants, Time now);
std::vector<Grant> GetFlattenedAndOtherGrants(std::span<const Grant> grants);
/// Returns the grants of one type. If an id or a text is passed, returns only the grants with that subject.
std::vector<Grant> FindGrants(const GrantList& grants, GrantType type, int subjectId = 0,
                              const std::string& subject = {});

PlayerCommand CreateRewardGrantsCommand(const std::vector<Grant>& rewards, GrantContextType reason);
void AddGrantCommands(CommandTable& commands);

} // namespace game

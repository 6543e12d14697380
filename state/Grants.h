#pragma once

#include "state/GrantContext.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

using GrantList = google::protobuf::RepeatedPtrField<Grant>;

/// `expiringSeconds` is for grants that expire.
Grant MakeGrant(GrantType type, int subjectId, int amount, int expiringSeconds = 0);

/// The grants that were actually given, after requirements, random rolls and what the player already owned.
struct GrantResult {
    std::vector<Grant> AllGrants;

    void Add(Grant grant) { AllGrants.push_back(std::move(grant)); }
    /// Returns the grants with the amounts of the same resource summed, followed by all others.
    std::vector<Grant> Flattened() const;
    /// Returns the grants as the result of a command.
    GenericGrantsCommandResult ToCommandResult() const;
};

/// Gives the grants in order. Each one's requirements see the changes of those before it.
GrantResult ProcessGrants(LivePlayer& player, const GrantList& grants, Time now, const GrantContext& why);
void ProcessGrant(LivePlayer& player, const Grant& grant, Time now, const GrantContext& why, GrantResult& result);
/// Gives the rewards of a content record; none if the record is no grant list.
GrantResult ProcessGrantList(LivePlayer& player, int grantListEtid, Time now, const GrantContext& why);

/// Turns a random grant into a resource grant. The amount is rolled on this random stream.
Grant RollAmount(LivePlayer& player, const Grant& grant, const std::string& stream);

/// Gives one type of grant: changes the player, and adds what was given to the result.
using GrantRule = void (*)(LivePlayer& player, const Grant& grant, Time now, const GrantContext& why,
                           GrantResult& result);
/// Registers a feature's own type of grant. Until then such a grant gives nothing.
void RegisterGrant(GrantType type, GrantRule rule);
/// Resolves a grant that depends on the time, such as today's tile, into grants that do not. Resolving those again must
/// change nothing.
using GrantResolver = std::vector<Grant> (*)(const LivePlayer& player, const Grant& grant, Time now);
/// Registers how to resolve a type of grant, which happens when one is given or promised.
void RegisterGrantResolver(GrantType type, GrantResolver resolver);
/// Returns the types that no feature has registered yet.
std::vector<GrantType> UnregisteredGrants();

/// Returns what the list would give now, as grants without requirements that can be stored and given later.
std::vector<Grant> ResolveGrants(const LivePlayer& player, const GrantList& grants, Time now);

// --- Lists of grants, for screens.
std::vector<Grant> GetRequirementPassingGrants(const LivePlayer& player, const GrantList& grants, Time now);
std::vector<Grant> GetFlattenedAndOtherGrants(std::span<const Grant> grants);
/// Returns the grants of one type; with an id or a text, only those with that subject.
std::vector<Grant> FindGrants(const GrantList& grants, GrantType type, int subjectId = 0,
                              const std::string& subject = {});

PlayerCommand CreateRewardGrantsCommand(const std::vector<Grant>& rewards, GrantContextType reason);
void AddGrantCommands(CommandTable& commands);

} // namespace game

// Help requests in teams: one member asks, others help, and both get a reward.
#include "backend/HelpRequests.h"

#include "backend/Bots.h"
#include "backend/Standings.h"
#include "backend/Teams.h"

namespace backend {

namespace {

/// Returns the rules that the request type had when the request was posted; null if they are unknown.
const json::object* FindRequestRules(const ServiceContext& context, std::string_view type, Int posted) {
    // `ruleHistory` owns the rules, so the returned pointer stays valid.
    const auto rulesByType = context.ruleHistory.At("HelpRequests", posted);
    const json::value* rules = rulesByType ? rulesByType->if_contains(type) : nullptr;
    return rules && rules->is_object() ? &rules->get_object() : nullptr;
}

Int Limit(const ServiceContext& context, std::string_view type, std::string_view name) {
    const json::value* limits =
        context.settings.community.at("TeamConfiguration").at("TeamRequestConfiguration").as_object().if_contains(type);
    // A type of request that the settings no longer contain has no limits.
    return limits ? limits->at(name).to_number<Int>() : maxNumber;
}

std::string RewardPayload(const ServiceContext& context, std::string_view type, Int posted, std::string_view name) {
    return json::serialize(FindRequestRules(context, type, posted)->at(name));
}

/// Returns the signature of a reward. The game does not grant a reward without it.
std::string SignPayload(const ServiceContext& context, std::string_view payload, std::string_view request, Id owner,
                        Id clicker) {
    return Md5(fmt::format("{}-{}-{}-{}-{}", payload, context.settings.helpSalt, request, owner, clicker));
}

struct HelpRequest {
    Id id = 0, owner = 0, team = 0;
    std::string key, type;
    Int helpersNeeded = 0; ///< number of helpers needed before the owner gets the reward
    Int posted = 0, expires = 0;
};

/// Finds the help request that the caller names; none if the request or its rewards are unknown.
std::optional<HelpRequest> FindHelpRequest(const Call& call) {
    const std::string key = call.Text("RequestId");
    const auto found = call.Data().Find<Id, Id, Id, std::string, Int, Int, Int>(
        "SELECT id, player, team, type, places, posted, expires FROM help_request WHERE key = ?", key);
    if (!found) return {};
    const auto& [id, owner, team, type, helpersNeeded, posted, expires] = *found;
    if (!FindRequestRules(call.context, type, posted)) return {};
    return HelpRequest{id, owner, team, key, type, helpersNeeded, posted, expires};
}

json::object DescribeRequest(const Call& call, Id id) {
    const auto [key, player, type, data, helpersNeeded, posted, expires] =
        call.Data()
            .Find<std::string, Id, std::string, std::string, Int, Int, Int>(
                "SELECT key, player, type, data, places, posted, expires FROM help_request WHERE id = ?", id)
            .value();
    json::array clickers;
    for (const auto& [clicker, at, meta, isClaimed] : call.Data().All<Id, Int, std::string, bool>(
             "SELECT player, at, data, is_claimed FROM help_click WHERE request = ? ORDER BY at, player", id))
        clickers.push_back({{"PlayerId", clicker}, {"ClickedOn", at}, {"MetaData", meta}, {"Claimed", isClaimed}});
    return {{"UniqueId", key},
            {"PlayerId", player},
            {"PostedOn", posted},
            {"ExpiresOn", expires},
            {"Type", type},
            {"ClickerPayload", RewardPayload(call.context, type, posted, "ClickerPayload")},
            {"ReceiverPayload", RewardPayload(call.context, type, posted, "ReceiverPayload")},
            {"ClickerMax", helpersNeeded},
            {"GameSpecificMetaData", data},
            {"GameSpecificUserData", ""},
            {"Clickers", std::move(clickers)}};
}

ChangeResult CreateRequest(const Call& call) {
    const Id player = call.caller.player, team = TeamOf(call.Data(), player);
    const Int now = call.Now();
    const std::string type = call.Text("RequestType");
    const json::object* rules = FindRequestRules(call.context, type, now);
    if (!team) return Refuse(Refusal::NotInTeam);
    if (!rules) return Refuse(Refusal::Unknown);
    const auto recentRequests =
        call.Data().Find<Int>("SELECT COUNT(*) FROM help_request WHERE player = ? AND type = ? AND posted >= ?", player,
                              type, now - Limit(call.context, type, "ReceiverLimitFreq"));
    if (*recentRequests >= Limit(call.context, type, "ReceiverLimitCount")) return Refuse(Refusal::NotAllowed);
    for (const Id oldRequest : call.Data().All<Id>("SELECT id FROM help_request WHERE player = ? AND expires < ?",
                                                   player, now - settledKeepTime)) {
        call.Data().Run("DELETE FROM help_click WHERE request = ?", oldRequest);
        call.Data().Run("DELETE FROM help_request WHERE id = ?", oldRequest);
    }
    // A request cannot get more helpers than there are other members, since each of them can help only once.
    const Int otherMembers = call.Data().Find<Int>("SELECT COUNT(*) - 1 FROM team_member WHERE team = ?", team).value();
    const Int helpersNeeded = std::max(Int(1), std::min(otherMembers, NumberOf(*rules, "ClickerMax")));
    call.Data().Run("INSERT INTO help_request (key, player, team, type, data, places, posted, expires) "
                    "VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
                    NewKey(), player, team, type, call.Text("GameSpecificData", 1000), helpersNeeded, now,
                    now + NumberOf(*rules, "Seconds"));
    const Id requestId = call.Data().LastId();
    NotifyTeam(call, team, "TeamRequest", json::serialize(DescribeRequest(call, requestId)));
    return requestId;
}

ChangeResult ClickRequest(const Call& call) {
    const Id player = call.caller.player;
    const Int now = call.Now();
    const auto help = FindHelpRequest(call);
    // If the player has already helped, this request is a retry whose first answer was lost.
    if (help &&
        call.Data().Find<Id>("SELECT player FROM help_click WHERE request = ? AND player = ?", help->id, player))
        return help->id;
    const bool isTooLate = help && help->expires <= now && !IsBot(player); // bots may help late, after an outage
    // Team 0 means no team, so comparing the two teams is not enough.
    if (!help || !help->team || help->team != TeamOf(call.Data(), player) || help->owner == player || isTooLate)
        return Refuse(Refusal::NotAllowed);
    const auto helperCount = call.Data().Find<Int>("SELECT COUNT(*) FROM help_click WHERE request = ?", help->id);
    const auto recentHelps =
        call.Data().Find<Int>("SELECT COUNT(*) FROM help_click c JOIN help_request r ON r.id = c.request "
                              "WHERE c.player = ? AND r.type = ? AND c.at >= ?",
                              player, help->type, now - Limit(call.context, help->type, "ClickerLimitFreq"));
    if (*helperCount >= help->helpersNeeded || *recentHelps >= Limit(call.context, help->type, "ClickerLimitCount"))
        return Refuse(Refusal::NotAllowed);
    call.Data().Run("INSERT INTO help_click (request, player, at, data) VALUES (?, ?, ?, ?)", help->id, player, now,
                    call.Text("GameSpecificData", 1000));
    NotifyTeam(call, help->team, "TeamRequest", json::serialize(DescribeRequest(call, help->id)));
    return help->id;
}

ChangeResult ClaimRequest(const Call& call) {
    const auto help = FindHelpRequest(call);
    if (!help || help->owner != call.caller.player) return Refuse(Refusal::NotAllowed);
    // If the client repeats the claim, it must name the same helper.
    const auto [helpers, rewardedHelper] =
        call.Data()
            .Find<Int, Int>("SELECT COUNT(*), COALESCE(MAX(player * is_claimed), 0) FROM help_click WHERE request = ?",
                            help->id)
            .value();
    if (helpers < help->helpersNeeded || (rewardedHelper && rewardedHelper != call.Number("ClickingPlayer")))
        return Refuse(Refusal::NotAllowed);
    if (!call.Data().Run("UPDATE help_click SET is_claimed = 1 WHERE request = ? AND player = ?", help->id,
                         call.Number("ClickingPlayer")))
        return Refuse(Refusal::NotAllowed);
    return help->id;
}

Answer AnswerCreateRequest(const Call& call, Id requestId) {
    return json::object{{"NewRequest", DescribeRequest(call, requestId)}};
}

Answer AnswerHelpClick(const Call& call, Id requestId) {
    const HelpRequest help = FindHelpRequest(call).value();
    const std::string payload = RewardPayload(call.context, help.type, help.posted, "ClickerPayload");
    return json::object{{"NewRequest", DescribeRequest(call, requestId)},
                        {"ClickPayload", payload},
                        {"Signature", SignPayload(call.context, payload, help.key, help.owner, call.caller.player)}};
}

Answer AnswerHelpClaim(const Call& call, Id) {
    const HelpRequest help = FindHelpRequest(call).value();
    const std::string payload = RewardPayload(call.context, help.type, help.posted, "ReceiverPayload");
    return json::object{
        {"Payload", payload},
        {"Signature", SignPayload(call.context, payload, help.key, help.owner, call.Number("ClickingPlayer"))}};
}

} // namespace

json::array DescribeRequests(const Call& call, Id player) {
    json::array requests;
    for (const auto& [id, type, posted] : call.Data().All<Id, std::string, Int>(
             "SELECT id, type, posted FROM help_request WHERE player = ? AND (expires "
             "> ? OR EXISTS (SELECT 1 FROM help_click "
             "WHERE request = id AND is_claimed = 0)) ORDER BY posted DESC LIMIT 10",
             player, call.Now()))
        if (FindRequestRules(call.context, type, posted)) requests.push_back(DescribeRequest(call, id));
    return requests;
}

json::object DescribeHelpState(const Call& call) {
    const Id player = call.caller.player;
    const Int oneWeekAgo = call.Now() - week;
    json::object types;
    const auto add = [&](const std::string& type, std::string_view list, Int at) {
        json::value& state = types[type];
        if (!state.is_object()) state = json::object{{"RecentSends", json::array()}, {"RecentClicks", json::array()}};
        state.as_object()[list].as_array().push_back(at);
    };
    for (const auto& [type, at] : call.Data().All<std::string, Int>(
             "SELECT type, posted FROM help_request WHERE player = ? AND posted >= ?", player, oneWeekAgo))
        add(type, "RecentSends", at);
    for (const auto& [type, at] :
         call.Data().All<std::string, Int>("SELECT r.type, c.at FROM help_click c "
                                           "JOIN help_request r ON r.id = c.request WHERE c.player = ? AND c.at >= ?",
                                           player, oneWeekAgo))
        add(type, "RecentClicks", at);
    return {{"RequestState", {{"Types", std::move(types)}}}};
}

Int CountRecentHelps(const Call& call, Id player) {
    return call.Data()
        .Find<Int>("SELECT COUNT(*) FROM help_click WHERE player = ? AND at >= ?", player, call.Now() - week)
        .value();
}

void AddHelpActions(Actions& actions) {
    actions["Social/Team/CreateRequest"] = {Needs::Player, CreateRequest, AnswerCreateRequest};
    actions["Social/Team/ClickRequest"] = {Needs::Player, ClickRequest, AnswerHelpClick};
    actions["Social/Team/ClaimRequest"] = {Needs::Player, ClaimRequest, AnswerHelpClaim};
}

} // namespace backend

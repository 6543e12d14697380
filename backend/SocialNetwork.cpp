// Links players with their accounts at social networks.
#include "backend/SocialNetwork.h"

#include "backend/Profiles.h"

namespace backend {

namespace {

/// Returns the social network account that the request contains. The service cannot check such accounts, so it accepts
/// them only in tests, with the token "test:NAME".
std::optional<json::object> RequestedUser(const Call& call) {
    for (const char* kind : {"Facebook", "FacebookLimited"}) {
        const json::object& sent = call.Object(kind);
        const std::string token = TextOf(sent, "AuthToken");
        if (call.context.settings.isTrial && token.starts_with("test:") && NumberOf(sent, "FacebookUserId") > 0)
            return sent;
    }
    return {};
}

std::optional<Id> OtherPlayerLinkedTo(const Call& call, const json::object& user) {
    return call.Data().Find<Id>("SELECT player FROM network_user WHERE id = ? AND player <> ?",
                                NumberOf(user, "FacebookUserId"), call.caller.player);
}

ChangeResult LinkNetworkUser(const Call& call) {
    const auto user = RequestedUser(call);
    if (!user) return Refuse(Refusal::Unknown);
    if (OtherPlayerLinkedTo(call, *user) && !FlagOf(*user, "Confirm"))
        // Another player has already linked this account. Changes nothing: the response tells the client to ask the
        // player, and then to repeat the request with "Confirm".
        return 0;
    call.Data().Run("DELETE FROM network_user WHERE player = ?", call.caller.player);
    call.Data().Run("INSERT OR REPLACE INTO network_user (id, player, name) VALUES (?, ?, ?)",
                    NumberOf(*user, "FacebookUserId"), call.caller.player, TextOf(*user, "AuthToken", 105).substr(5));
    return 1;
}

Answer AnswerNetworkLink(const Call& call, Int isLinked) {
    const json::object user = RequestedUser(call).value();
    if (!isLinked) {
        const auto owner = OtherPlayerLinkedTo(call, user);
        return json::object{
            {"RequiresConfirm", true},
            {"ExistingProfile",
             owner ? json::value(*DescribePlayer(call.context, *owner, call.caller.player)) : json::value()}};
    }
    return json::object{{"RequiresConfirm", false},
                        {"NewProfile", DescribePlayer(call.context, call.caller.player, call.caller.player).value()},
                        {"FBMe", DescribeNetworkUser(call.context, call.caller.player).value_or(json::object())},
                        {"NewFriends", json::array()}};
}

} // namespace

std::optional<json::object> DescribeNetworkUser(ServiceContext& context, Id player) {
    const auto found = context.data.Find<Id, std::string>("SELECT id, name FROM network_user WHERE player = ?", player);
    if (!found) return {};
    const auto& [id, name] = *found;
    return json::object{{"FacebookId", id}, {"FirstName", name}};
}

void AddSocialNetworkActions(Actions& actions) {
    actions["Social/SocialNetwork"] = {Needs::Player, LinkNetworkUser, AnswerNetworkLink};
}

} // namespace backend

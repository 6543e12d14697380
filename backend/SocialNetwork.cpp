// Links players with their accounts at social networks.
#include "backend/SocialNetwork.h"

#include "backend/Profiles.h"

namespace backend {

namespace {

/// The service cannot check such accounts. Only trials accept one, as "test:NAME".
std::optional<json::object> SentUser(const Call& call) {
    for (const char* kind : {"Facebook", "FacebookLimited"}) {
        const json::object& sent = call.Object(kind);
        const std::string token = TextOf(sent, "AuthToken");
        if (call.context.settings.isTrial && token.starts_with("test:") && NumberOf(sent, "FacebookUserId") > 0)
            return sent;
    }
    return {};
}

std::optional<Id> OtherOwner(const Call& call, const json::object& user) {
    return call.Data().Find<Id>("SELECT player FROM network_user WHERE id = ? AND player <> ?",
                                NumberOf(user, "FacebookUserId"), call.caller.player);
}

ChangeResult Link(const Call& call) {
    const auto user = SentUser(call);
    if (!user) return Refuse(Refusal::Unknown);
    if (OtherOwner(call, *user) && !FlagOf(*user, "Confirm")) return 0; // the client asks for confirmation first
    call.Data().Run("DELETE FROM network_user WHERE player = ?", call.caller.player);
    call.Data().Run("INSERT OR REPLACE INTO network_user (id, player, name) VALUES (?, ?, ?)",
                    NumberOf(*user, "FacebookUserId"), call.caller.player, TextOf(*user, "AuthToken", 105).substr(5));
    return 1;
}

Answer AnswerNetworkLink(const Call& call, Int isLinked) {
    const json::object user = SentUser(call).value();
    if (!isLinked) {
        const auto owner = OtherOwner(call, user);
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
    actions["Social/SocialNetwork"] = {Needs::Player, Link, AnswerNetworkLink};
}

} // namespace backend

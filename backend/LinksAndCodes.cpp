// Invitation links, promotion codes and telemetry.
#include "backend/LinksAndCodes.h"

#include "backend/GuestTransfer.h"
#include "backend/Names.h"
#include "backend/Tokens.h"

namespace backend {

namespace {

constexpr Int linkLife = 90 * day, maxLinksPerPlayer = 100;

std::optional<json::object> DescribeLink(const Call& call, std::string_view id) {
    const auto found = call.Data().Find<Id, Id, std::string, bool, Int, Int>(
        "SELECT player, app, url, is_app_link, created, expires FROM link WHERE id = ? AND expires > ?", id,
        call.Now());
    if (!found) return {};
    const auto& [player, app, url, isAppLink, created, expires] = *found;
    return json::object{{"UniqueID", id}, {"AppId", app},         {"CreatedByPlayer", player}, {"CreatedOn", created},
                        {"URL", url},     {"ExpiresOn", expires}, {"IsAppLink", isAppLink}};
}

ChangeResult CreateLink(const Call& call) {
    const std::string url = call.Text("URL");
    if (url.size() > 2048) return Refuse(Refusal::Unknown);
    call.Data().Run(
        "INSERT INTO link (id, player, app, url, is_app_link, created, expires) VALUES (?, ?, ?, ?, ?, ?, ?)", NewKey(),
        call.caller.player, call.app, url, call.Flag("IsAppLink"), call.Now(), call.Now() + linkLife);
    call.Data().Run("DELETE FROM link WHERE player = ?1 AND id NOT IN (SELECT id FROM link WHERE player = ?1 "
                    "ORDER BY created DESC LIMIT ?2)",
                    call.caller.player, maxLinksPerPlayer);
    return 0;
}

Answer AnswerLink(const Call& call, Id) {
    const auto id =
        call.Data().Find<std::string>("SELECT id FROM link WHERE player = ? AND url = ? ORDER BY created DESC LIMIT 1",
                                      call.caller.player, call.Text("URL"));
    auto link = id ? DescribeLink(call, *id) : std::nullopt;
    if (!link) return Refuse(Refusal::Unknown);
    return json::object{{"StructuredLink", std::move(*link)}};
}

/// Returns the id of the clicked link. In the request, the id may be followed by a letter that tells how the link was
/// sent.
std::string ClickedId(const Call& call) {
    constexpr std::size_t idSize = 32;
    return call.Text("UniqueId").substr(0, idSize);
}

/// Counts the click on a link. The creator of an app link also becomes the player's inviter, if the player installed
/// the game less than a day ago and has no inviter yet.
ChangeResult ClickLink(const Call& call) {
    const bool isInvited =
        call.Data().Run("UPDATE install SET inviter = l.player FROM link l WHERE l.id = ?1 AND l.is_app_link "
                        "AND l.expires > ?2 AND l.player <> ?3 AND install.player = ?3 AND install.inviter = 0 "
                        "AND install.at > ?2 - ?4",
                        ClickedId(call), call.Now(), call.caller.player, day) > 0;
    if (isInvited) {
        const Id inviter =
            call.Data().Find<Id>("SELECT inviter FROM install WHERE player = ?", call.caller.player).value();
        call.context.notifications.push_back({inviter, {{"Subject", "Profile"}, {"SentBy", call.caller.player}}});
    }
    return call.Data().Run("UPDATE link SET clicks = clicks + 1 WHERE id = ?", ClickedId(call));
}

Answer AnswerClick(const Call& call, Id) {
    auto link = DescribeLink(call, ClickedId(call));
    if (!link) return Refuse(Refusal::Unknown);
    return json::object{{"StructuredLink", std::move(*link)}};
}

/// Moves a guest's data to another account. Refuses accounts with an email address, since the thief of a device could
/// otherwise take over their data.
ChangeResult TransferGuestAccount(const Call& call) {
    const auto isGuest =
        !call.Data().Find<Id>("SELECT id FROM credential WHERE account = ? AND email <> ''", call.caller.account);
    if (!isGuest) return Refuse(Refusal::Unknown);
    const auto receiver = IdentifyPlayer(call.context, call.Text("Receiver"));
    if (!receiver) return Refuse(receiver.error());
    if (receiver->player == call.caller.player) return 0;
    if (!FitsTransferLimits(call, receiver->player) || !TransferGuestData(call, receiver->player))
        return Refuse(Refusal::Unknown);
    return 0;
}

std::string ClaimPayload(const Call& call, std::string_view code) {
    return json::serialize(json::object{{"Code", code}, {"Player", call.caller.player}});
}

/// Returns the promotion code of the request. A lookup contains the code itself. A claim contains the signed payload
/// from the answer to the lookup.
std::expected<std::string, Refusal> ReadCode(const Call& call) {
    if (!call.Flag("Claim")) {
        std::string code = call.Text("PromoCode");
        std::ranges::transform(code, code.begin(), [](unsigned char c) { return std::toupper(c); });
        return code;
    }
    const std::string payload = call.Text("PromoCodePayload");
    if (!call.context.signer.IsSigned(payload, call.Text("PromoCodeSignature"))) return Refuse(Refusal::BadClaim);
    // The service also signs other texts, so a valid signature does not prove that this is a claim.
    const json::value claim = ParseUntrustedJson(payload);
    std::string code = claim.is_object() ? TextOf(claim.get_object(), "Code") : "";
    if (payload != ClaimPayload(call, code)) return Refuse(Refusal::BadClaim);
    return code;
}

/// Returns the reward of a code; none if the code is unknown. Clients convert codes to upper case, but the owner may
/// have written them in lower case.
std::optional<std::string> FindReward(const Call& call, std::string_view code) {
    const json::object& codes = call.context.settings.promoCodes;
    const auto found =
        std::ranges::find(codes, FoldCase(code), [](const auto& entry) { return FoldCase(entry.key()); });
    return found == codes.end() ? std::nullopt : std::optional(TextOf(codes, found->key()));
}

/// Looks up a promotion code or, with the flag "Claim", records that the player has used it. Each player can claim a
/// code once. A code that was looked up can be claimed even after it was removed from the settings.
ChangeResult LookUpOrClaimCode(const Call& call) {
    const auto code = ReadCode(call);
    if (!code) return Refuse(code.error());
    if (!call.Flag("Claim") && !FindReward(call, *code)) return Refuse(Refusal::UnknownCode);
    if (call.Data().Find<Id>("SELECT player FROM promo_claim WHERE code = ? AND player = ?", *code, call.caller.player))
        return Refuse(Refusal::CodeAlreadyClaimed);
    if (call.Flag("Claim"))
        call.Data().Run("INSERT INTO promo_claim (code, player) VALUES (?, ?)", *code, call.caller.player);
    return 0;
}

Answer AnswerCode(const Call& call, Id) {
    if (call.Flag("Claim")) return json::object();
    const std::string code = ReadCode(call).value(), payload = ClaimPayload(call, code);
    return json::object{{"Contents", FindReward(call, code).value_or("")},
                        {"Payload", payload},
                        {"PayloadSignature", call.context.signer.Sign(payload)}};
}

/// Stores a client's telemetry if the service runs in a test. Otherwise ignores it.
ChangeResult StoreReport(const Call& call) {
    if (call.context.settings.isTrial) call.context.AddToOutbox({{"Kind", "Report"}, {"Report", call.body}});
    return 0;
}

} // namespace

void AddLinkAndCodeActions(Actions& actions) {
    actions["Links/Link/Create"] = {Needs::Player, CreateLink, AnswerLink};
    actions["Links/Link/Click"] = {Needs::Player, ClickLink, AnswerClick};
    actions["Links/Link/Give"] = {Needs::Player, TransferGuestAccount, EmptyAnswer};
    actions["Links/Link/LogSend"] = {Needs::Player, {}, EmptyAnswer};
    actions["PromoCodes/PromoCode"] = {Needs::Player, LookUpOrClaimCode, AnswerCode};
    actions["Trace/Trace"] = actions["Analytics/StatsBatch"] =
        actions["Analytics/AdImpressionMax"] = {Needs::NoSignIn, StoreReport, EmptyAnswer, true};
}

} // namespace backend

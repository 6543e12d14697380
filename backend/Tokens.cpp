#include "backend/Tokens.h"

namespace backend {

namespace {

struct TokenContent {
    Id subject;
    Int generation;
};

std::string SignToken(const ServiceContext& context, char kind, Id subject, Int generation) {
    const std::string text = fmt::format("{}{}.{}", kind, subject, generation);
    return fmt::format("{}.{}", text, context.signer.Sign(text));
}

std::optional<TokenContent> ParseToken(const ServiceContext& context, char kind, std::string_view token) {
    const auto end = token.rfind('.');
    if (end == std::string_view::npos || end == 0 || token[0] != kind) return {};
    const std::string_view text = token.substr(0, end);
    if (!context.signer.IsSigned(text, token.substr(end + 1))) return {};
    TokenContent content{};
    const auto parsedSubject = std::from_chars(text.data() + 1, text.data() + text.size(), content.subject);
    std::from_chars(parsedSubject.ptr + 1, text.data() + text.size(), content.generation);
    return content;
}

std::optional<Refusal> CheckAccount(ServiceContext& context, Id account, Int generation) {
    const auto found =
        context.data.Find<Int, Int, Int>("SELECT generation, expires, deleted FROM account WHERE id = ?", account);
    if (!found) return Refusal::UnknownAccount;
    const auto& [currentGeneration, expires, deleted] = *found;
    if (deleted) return Refusal::AccountDeleted;
    if (currentGeneration != generation) return Refusal::BadToken;
    if (expires <= ServiceContext::DeviceNow()) return Refusal::ExpiredToken;
    return {};
}

} // namespace

std::string AccountToken(const ServiceContext& context, Id account, Int generation) {
    return SignToken(context, 'a', account, generation);
}

std::string PlayerToken(const ServiceContext& context, Id player, Int generation) {
    return SignToken(context, 'p', player, generation);
}

std::expected<Caller, Refusal> IdentifyCaller(ServiceContext& context, Needs needs, std::string_view accountToken,
                                              std::string_view playerToken) {
    if (needs == Needs::NoSignIn) return Caller();
    const auto account = ParseToken(context, 'a', accountToken);
    if (!account) return Refuse(Refusal::BadToken);
    if (const auto refusal = CheckAccount(context, account->subject, account->generation)) return Refuse(*refusal);
    if (needs == Needs::Account) return Caller{account->subject};

    const auto player = ParseToken(context, 'p', playerToken);
    if (!player || player->generation != account->generation) return Refuse(Refusal::BadToken);
    const auto owner = context.data.Find<Id>("SELECT account FROM player WHERE id = ?", player->subject);
    if (owner != account->subject) return Refuse(Refusal::BadToken);
    return Caller{account->subject, player->subject};
}

std::expected<Caller, Refusal> IdentifyPlayer(ServiceContext& context, std::string_view playerToken) {
    const auto player = ParseToken(context, 'p', playerToken);
    if (!player) return Refuse(Refusal::BadToken);
    const auto account = context.data.Find<Id>("SELECT account FROM player WHERE id = ?", player->subject);
    if (!account) return Refuse(Refusal::UnknownAccount);
    if (const auto refusal = CheckAccount(context, *account, player->generation)) return Refuse(*refusal);
    return Caller{*account, player->subject};
}

} // namespace backend

#include "economy/promo_codes/PromotionCodes.h"

#include "app/GameState.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "economy/promo_codes/PromotionCodeEntryDialog.h"
#include "platform/core/Log.h"
#include "services/storage/StorageManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/TrustedGains.h"
#include "ui/places/HomeEntries.h"

namespace game {

namespace {

std::string UpperCase(std::string code) {
    std::ranges::transform(code, code.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 32) : c; });
    return code;
}
} // namespace

std::optional<GrantList> ReadPromotionContents(const LivePlayer& player, std::string_view contents) {
    GrantList grants;
    for (const auto part : std::views::split(contents, '\n')) {
        const std::string_view line = client::Trim(std::string_view(part));
        if (line.empty()) continue;
        const std::size_t comma = std::min(line.find(','), line.size());
        const std::string name(client::Trim(line.substr(0, comma)));
        const std::string_view rest = line.substr(std::min(comma + 1, line.size()));
        const auto* record = player.Templates().GetEntityTemplateByNameThisIsExpensive(name);
        const auto amount = client::ParseNumber<int>(client::Trim(rest.substr(0, rest.find(','))));
        if (!record || !record->components().has_resource() || !amount || *amount < 1) {
            logger.Error("Failed to parse contents correctly, bad {}", record ? "qty" : "et");
            return {};
        }
        *grants.Add() = MakeGrant(ResourceGrant, record->entity_template_id(), *amount);
    }
    return grants;
}

PlayerCommand CreateApplyTrustedPromotionCodeCommand(std::string code, const GrantList& grants) {
    ApplyTrustedPromotionCodeCommand payload;
    payload.set_promotion_code(std::move(code));
    *payload.mutable_grants() = grants;
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ApplyTrustedPromotionCodeCommand& command, CommandScope& scope) {
    const std::string code = UpperCase(command.promotion_code());
    if (client::Contains(scope.player.record.applied_promotion_codes(), code))
        return ErrorResult("Duplicate promotion code applied!");
    scope.player.record.add_applied_promotion_codes(code);
    ProcessGrants(scope.player, command.grants(), scope.now, scope.CreateContext(GrantContextType::PromoCode));
    return OkResult();
}

void AddPromotionCodeCommands(CommandTable& commands) {
    commands.Add<ApplyTrustedPromotionCodeCommand>(SavePolicy::UrgentAndServerOnly);
    RegisterGainName<ApplyTrustedPromotionCodeCommand>(
        [](const auto& code) { return "code " + UpperCase(code.promotion_code()); });
}

} // namespace game

namespace client {

platform::Task<PromotionOffer> ApplyPromotionCode(std::string enteredCode) {
    constexpr int unreadable = int(game::Refusal::Unknown), unreachable = int(game::Refusal::NoAnswer),
                  alreadyApplied = int(game::Refusal::CodeAlreadyClaimed);
    const std::string code = game::UpperCase(std::string(Trim(enteredCode)));
    const auto isApplied = [&] { return Contains(GameState::Player->record.applied_promotion_codes(), code); };
    if (isApplied()) co_return PromotionOffer{.ErrorCode = alreadyApplied};
    if (!PromotionService::Check) co_return PromotionOffer{.ErrorCode = unreachable};
    const CheckedPromotion checked = co_await PromotionService::Check(code);
    if (!checked.Successful) co_return PromotionOffer{.ErrorCode = checked.ErrorCode};
    const auto grants = game::ReadPromotionContents(*GameState::Player, checked.Contents);
    if (!grants) co_return PromotionOffer{.ErrorCode = unreadable};
    if (co_await DetectOtherDevice()) co_return PromotionOffer{.ErrorCode = unreachable};
    // A second tap may have applied the code in the meantime.
    if (isApplied()) co_return PromotionOffer{.ErrorCode = alreadyApplied};
    const auto applied = co_await Enqueue(game::CreateApplyTrustedPromotionCodeCommand(code, *grants));
    if (!applied.successful()) co_return PromotionOffer{.ErrorCode = unreadable};
    if (PromotionService::Claim) co_await PromotionService::Claim(checked);
    co_return PromotionOffer{.Successful = true, .ResourceGrants = {grants->begin(), grants->end()}};
}

void RegisterPromotionCodes(Features& features) {
    game::AddPromotionCodeCommands(*features.commands);
    features.Layout<PromotionCodeEntryDialog>("UI/Dialogs/PromotionCodeEntryDialog");
    HomeEntries::Get().AddButton(SettingsRow::PromotionCode,
                                 {.icon = "Art/Icons/Gift",
                                  .textKey = "settings_promotion_code",
                                  .open = [] { WrapErrors(PromotionCodeEntryDialog::Display()); },
                                  .hasColours = true});
}

} // namespace client

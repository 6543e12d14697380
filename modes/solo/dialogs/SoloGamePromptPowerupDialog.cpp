#include "modes/solo/dialogs/SoloGamePromptPowerupDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "state/Resources.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using enum SoloGamePromptPowerupType;

namespace {
const platform::Log promptLog("client.SoloGamePromptPowerupDialog");
constexpr const char* typeNames[] = {"SeeWrong", "FreeLettersW2E", "FreeLettersCoin"};
} // namespace

platform::Task<bool> SoloGamePromptPowerupDialog::Display(SoloGamePromptPowerupType type, int powerupEtid,
                                                          SoloPowerups& powerups, std::string source) {
    auto parameters = std::make_shared<Parameters>();
    parameters->AssetName = "UI/Solo/SoloGamePromptPowerupDialog";
    parameters->Type = type;
    parameters->PowerupEtid = powerupEtid;
    parameters->Powerups = powerups;
    Stats::Count(StatsAction::solo_powerup_prompt,
                 {{StatsProp::source, std::move(source)}, {StatsProp::type, typeNames[int(type)]}});
    return ShowForAnswer(std::move(parameters));
}

void SoloGamePromptPowerupDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SoloGamePromptPowerupDialog::HeaderText, &SoloGamePromptPowerupDialog::BodyText,
           &SoloGamePromptPowerupDialog::PriceLabel, &SoloGamePromptPowerupDialog::PromptTypeSwitch,
           &SoloGamePromptPowerupDialog::PaymentSwitch, &SoloGamePromptPowerupDialog::OnAcceptClicked>();
}

void SoloGamePromptPowerupDialog::Show() {
    const auto& parameters = ParametersAs<Parameters>();
    const bool marksMistakes = parameters.Type == SeeWrong;
    PromptTypeSwitch->SetState(marksMistakes ? "seeWrong" : "letters");
    SafeSetText(HeaderText, game::General,
                marksMistakes ? "solo_prompt_powerup_reveal_wrong_header" : "solo_prompt_powerup_letters_header");
    SafeSetText(BodyText, game::General, marksMistakes ? "solo_prompt_wrong_body" : "solo_prompt_letters_body");
    const int etid = parameters.PowerupEtid;
    const auto price = SoloPowerupPrice(etid);
    if (!price) promptLog.Error("cannot render powerup with no offer {}", etid);
    const bool isOwned = price && price->Etid == etid;
    PaymentSwitch->SetState(parameters.Type == FreeLettersW2E ? "ad" : isOwned ? "owns" : "buy");
    const int shownAmount = isOwned ? game::GetResourceValue(*GameState::Player, etid, GameTime::Now())
                            : price ? price->Amount
                                    : 0;
    SafeSetText(PriceLabel, std::to_string(shownAmount));
}

platform::Task<void> SoloGamePromptPowerupDialog::Accept() {
    const ReentrancyGuard guard(isAccepting);
    if (!guard) co_return;
    const auto& parameters = ParametersAs<Parameters>();
    const auto powerups = parameters.Powerups;
    auto usedPowerup = co_await powerups->PayAndApply(parameters.PowerupEtid, parameters.Type == FreeLettersW2E
                                                                                  ? PowerupPayment::Video
                                                                                  : PowerupPayment::StockOrCoins);
    if (!usedPowerup) co_return;
    WrapErrors(powerups->Show(std::move(*usedPowerup), {}));
    CloseWith(true);
}

} // namespace client

#include "social/profile/PlayerProfileWidget.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "state/LivePlayer.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

std::optional<std::int64_t> GetMyScore(const std::string& leaderboardName) {
    const game::LivePlayer& live = *GameState::Player;
    const game::Player& player = live.record;
    const std::map<std::string_view, std::int64_t> scores{
        {"gems_earned", player.gems_earned()},
        {"gems_earned_real", player.gems_earned_real()},
        {"gems_purchased", player.gems_purchased()},
        {"gems", game::GetResourceValue(live, game::KnownETs::ResourceGems, GameTime::Now())},
        {"ltv", std::int64_t(player.lifetime_spend_cents()) + player.lifetime_spend_subscription_cents()},
        {"interstitials", player.player_history().forced_interstitials_seen()},
        {"turns", player.turns_completed()},
        {"rvs", player.player_history().rvs_seen()},
        {"elo", player.my_elo()},
        {"word_submitted", player.player_history().total_words_found()},
        {"highest_level", player.player_history().total_levels_completed()},
        {"progression_score", game::GetResourceValue(live, game::KnownETs::ScoreCurrency, GameTime::Now())}};
    const auto found = scores.find(leaderboardName);
    return found == scores.end() ? std::nullopt : std::optional(found->second);
}

void PlayerProfileWidget::Describe(platform::Description& d) {
    d.Bind<&PlayerProfileWidget::ScreenName, &PlayerProfileWidget::PlayerScore, &PlayerProfileWidget::ProfilePic>();
    d.Optional<&PlayerProfileWidget::xpBar, &PlayerProfileWidget::OnClick>();
}

void PlayerProfileWidget::Render(std::optional<PlayerProfile> profile, std::int64_t playerScore, bool isMe,
                                 bool showSuffix, const std::string& leaderboardName) {
    shownProfile = std::move(profile);
    WrapErrors(!shownProfile ? ProfilePic->InitAsOther(std::nullopt)
               : isMe        ? ProfilePic->InitAsMe()
                             : ProfilePic->InitAsOther(shownProfile));
    if (!shownProfile) {
        ScreenName->SetText(Loc::alize("unknown_player"));
        PlayerScore->SetText("");
        return;
    }
    const std::string name = showSuffix ? shownProfile->ScreenName : shownProfile->ScreenNameWithoutSuffix();
    ScreenName->SetText(name.empty() ? Loc::alize("a_player") : EscapeUntrustedText(name, 40));
    const std::int64_t score = isMe ? GetMyScore(leaderboardName).value_or(playerScore) : playerScore;
    PlayerScore->SetText(leaderboardName == "ltv" ? fmt::format("${}.00", score / 100) : FormatNumber(score));
    if (xpBar && isMe) xpBar->UpdateXpProgressBar(game::KnownETs::FeaturePlayerLevel);
}

void PlayerProfileWidget::OnClick() {
    if (shownProfile && ClickHandler) ClickHandler(*shownProfile);
}

} // namespace client

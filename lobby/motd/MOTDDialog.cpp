#include "lobby/motd/MOTDDialog.h"

#include "app/GameState.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "lobby/motd/MOTDManager.h"
#include "lobby/motd/MOTDStats.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "progression/achievements/FlyUpAchievementRewards.h"
#include "state/FeatureHooks.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Ref;

namespace {

/// Returns the feature that a message about an event or about challenges opens. For such a message, ActionUrl is the
/// name of a content record instead of a URL.
std::optional<int> FindFeature(const MOTD& motd) {
    const auto* feature = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(motd.ActionUrl);
    return feature ? std::optional(feature->entity_template_id()) : std::nullopt;
}

platform::Task<void> ShowGifts(std::vector<MOTD> gifts) {
    for (const MOTD& gift : gifts) co_await FlyUpAchievementRewards::Play(gift.Grants, false, gift.Header);
}

} // namespace

void MOTDDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&MOTDDialog::Templates, &MOTDDialog::HeaderText, &MOTDDialog::PostedOnText, &MOTDDialog::CarouselBody,
           &MOTDDialog::DotBody, &MOTDDialog::CarouselNavigation, &MOTDDialog::PageDotTemplate,
           &MOTDDialog::Carousel>();
}

platform::Task<bool> MOTDDialog::Display() { return ShowForAnswer<bool>("UI/Dialogs/MOTDDialog"); }

void MOTDDialog::Show() {
    SafeSetActive(Templates, false);
    SafeSetActive(PageDotTemplate, false);
    for (const MOTD& motd : ServiceLocator::MOTDs->GetRelevantMOTDs())
        if (pages.size() < maxMotds) AddPage(motd);
    if (pages.empty()) return Close();
    WrapErrors(ShowGifts(std::move(giftsOnLaterPages)));
    Carousel->OnActiveIndexChanged = [this](int index) { ActiveIndexChanged(index); };
    std::vector<Ref<platform::Node>> contents;
    for (const auto& page : pages) contents.push_back(page->node);
    Carousel->SetPages(std::move(contents), dots);
    Carousel->Init();
    CarouselNavigation->SetActive(pages.size() > 1);
}

void MOTDDialog::AddPage(const MOTD& motd) {
    const auto layoutTemplate =
        std::ranges::find(Templates, motd.Template, [](const auto& one) { return one->ForTemplate; });
    if (layoutTemplate == Templates.end())
        return logger.Error("Failed to find template for type {}",
                            platform::NamesOfValues<MOTDTemplateType>()[size_t(motd.Template)]);
    platform::Node& page = Copy(*(*layoutTemplate)->node, CarouselBody.Get());
    page.Stretch();
    page.SetActive(true);
    pages.emplace_back(page.Get<MOTDLayoutTemplate>());
    pages.back()->OnInGameAction = [this](const MOTD& used) { HandleMOTDAction(used); };
    const bool isGift = motd.RewardOnOpen && !motd.Grants.empty() && !motd.WasRewarded();
    pages.back()->Layout(motd);
    if (isGift && pages.size() > 1) giftsOnLaterPages.push_back(motd);
    platform::Node& dot = Copy(*PageDotTemplate->node, DotBody.Get());
    dot.SetActive(true);
    dots.emplace_back(dot.Get<CarouselDot>());
}

void MOTDDialog::ActiveIndexChanged(int index) {
    const MOTD& motd = pages[size_t(index)]->Message();
    HeaderText->SetText(motd.Header);
    SafeSetActive(PostedOnText, motd.ShowPostedOn);
    SafeSetText(PostedOnText, game::General, "motd_posted_on", {{"date", FormatShortDate(ToLocalTime(motd.LiveDate))}});
    Stats::Count(StatsAction::motd_view, DescribeForStats(motd));
}

void MOTDDialog::HandleMOTDAction(const MOTD& motd) {
    const HomeEntries& home = HomeEntries::Get();
    switch (motd.ActionType) {
    case MOTDActionType::Store: WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::MOTD)); break;
    case MOTDActionType::CreateMatch: home.OpenFeature(game::KnownETs::DuelMatches, "motd"); break;
    case MOTDActionType::Challenges:
    case MOTDActionType::Event:
        home.OpenFeature(FindFeature(motd).value_or(game::KnownETs::FeatureHighStakes), "motd");
        break;
    default: break;
    }
    Close();
}

} // namespace client

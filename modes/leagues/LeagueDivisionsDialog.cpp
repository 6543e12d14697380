#include "modes/leagues/LeagueDivisionsDialog.h"

#include "analytics/Stats.h"
#include "modes/leagues/GameLeagueManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

platform::Task<bool> LeagueDivisionsDialog::Display() {
    Stats::Count(StatsAction::leagues_view_divisions);
    return ShowForAnswer<bool>("UI/Leagues/LeagueDivisionsDialog");
}

void LeagueDivisionsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&LeagueDivisionsDialog::LeagueDivisionList>();
}

void LeagueDivisionsDialog::Show() {
    LeagueDivisionList->Init();
    const auto& service = GameLeagueManager::Service();
    const LeagueTier* currentTier = service.CurrentTier();
    ListItems rows;
    int myRow = -1, promotionCountAbove = 0;
    const auto tiers = service.Rules() ? service.Rules()->Tiers : std::vector<LeagueTier>();
    for (const LeagueTier& tier : std::views::reverse(tiers)) {
        auto row = std::make_shared<LeagueDivisionCellData>();
        row->Tier = tier;
        row->IsMine = currentTier && currentTier->Id == tier.Id;
        row->ShowsPromotionRule = rows.empty() || tier.PromotionCount != promotionCountAbove;
        promotionCountAbove = tier.PromotionCount;
        if (row->IsMine) myRow = int(rows.size());
        rows.push_back(std::move(row));
    }
    LeagueDivisionList->Populate(std::move(rows));
    if (myRow >= 0) LeagueDivisionList->Scroller->JumpToDataIndex(myRow, {.5f, .5f});
}

void LeagueDivisionLineItem::Describe(platform::Description& d) {
    using Row = LeagueDivisionLineItem;
    ListCellItem::Describe(d);
    d.Bind<&Row::Badge, &Row::Frame, &Row::TintImage, &Row::NameLabel, &Row::MovesLabel, &Row::MyState>();
    d.Optional<&Row::BonusPercentageLabel, &Row::BonusPercentageContainer>();
}

void LeagueDivisionLineItem::OnNewDataReceived() {
    const auto& row = DataAs<LeagueDivisionCellData>();
    const LeagueTier& tier = row.Tier;
    Badge->Render(tier.Id);
    Frame->InitFrameOnly(tier.Id);
    NameLabel->SetText(LeagueName(tier.Id));
    MyState->SetActive(row.IsMine);
    if (const auto tint = platform::Colour::Parse(tier.TintColor)) SafeSetColor(TintImage, *tint);
    const bool isTop = tier.PromotionCount == 0;
    MovesLabel->node->SetActive(row.IsMine || row.ShowsPromotionRule);
    MovesLabel->SetText(Loc::alize(isTop ? "leagues_top_rule" : "leagues_promotion_rule",
                                   {{"places", std::to_string(isTop ? tier.DemotionCount : tier.PromotionCount)}}));
    SafeSetActive(BonusPercentageContainer, tier.BonusRewardPercentage > 0);
    SafeSetText(BonusPercentageLabel, fmt::format("+{}%", int(std::nearbyint(tier.BonusRewardPercentage * 100))));
}

} // namespace client

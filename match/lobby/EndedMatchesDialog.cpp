#include "match/lobby/EndedMatchesDialog.h"

#include "app/util/Culture.h"
#include "match/lifecycle/OpponentName.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void EndedMatchesDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    using Dialog = EndedMatchesDialog;
    d.Bind<&Dialog::HeaderText, &Dialog::BodyText, &Dialog::crownsText, &Dialog::coinsText, &Dialog::gains,
           &Dialog::crownsGain, &Dialog::coinsGain, &Dialog::ofOne, &Dialog::ofSeveral, &Dialog::list,
           &Dialog::viewport, &Dialog::lineTemplate, &Dialog::picture, &Dialog::most, &Dialog::OnLookClicked>();
}

void EndedMatchesDialog::Show() {
    const auto& [matches, crowns, coins] = About<MatchEndings>();
    const bool isOne = matches.size() == 1;
    HeaderText->SetText(isOne ? DescribeResult(matches[0]) : Loc::alize("ended_matches_header"));
    SafeSetActive(ofOne, isOne);
    SafeSetActive(ofSeveral, !isOne);
    if (isOne) WrapErrors(ShowOpponent(matches[0]));
    SafeSetText(crownsText, "+" + FormatNumber(crowns));
    SafeSetText(coinsText, "+" + FormatNumber(coins));
    SafeSetActive(crownsGain, crowns > 0);
    SafeSetActive(coinsGain, coins > 0);
    SafeSetActive(gains, crowns > 0 || coins > 0);
    if (isOne) return;
    for (const Match& match : matches) {
        platform::Node& line = Copy(*lineTemplate->node, list.Get());
        line.SetActive(true);
        WrapErrors(line.Get<EndedMatchLine>()->Load(match));
    }
    node->LayoutNow();
    viewport->SetSize({viewport->Size().x, std::min(most, list->Size().y)});
}

platform::Task<void> EndedMatchesDialog::ShowOpponent(Match match) {
    const auto tell = [&] {
        BodyText->SetText(Loc::alize("ended_match_body", {{"screenName", GetOpponentName(match)}}));
    };
    tell();
    co_await picture->InitAsOther(match.OpponentId());
    tell(); // known by now
}

void EndedMatchLine::Describe(platform::Description& d) {
    d.Bind<&EndedMatchLine::picture, &EndedMatchLine::nameText, &EndedMatchLine::resultText>();
}

platform::Task<void> EndedMatchLine::Load(Match match) {
    resultText->SetText(DescribeResult(match));
    nameText->SetText(GetOpponentName(match));
    co_await picture->InitAsOther(match.OpponentId());
    nameText->SetText(GetOpponentName(match)); // known by now
}

} // namespace client

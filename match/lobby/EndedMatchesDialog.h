#pragma once

#include "platform/draw/Text.h"
#include "services/social/matches/Match.h"
#include "ui/BaseDialog.h"

namespace client {

class PlayerProfilePic;

/// What became of matches that ended without the player, and what they have brought him.
struct MatchEndings {
    std::vector<Match> matches;
    int crowns = 0, coins = 0;
};

/// Tells them; of a single one he may see the board: true when he wants to.
class EndedMatchesDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* Layout = "UI/Dialogs/EndedMatchesDialog";
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Task<void> ShowOpponent(Match match);
    void OnLookClicked() { CloseWith(true); }

    platform::Ref<platform::Text> HeaderText, BodyText, crownsText, coinsText;
    platform::Ref<platform::Node> gains, crownsGain, coinsGain, list, viewport;
    std::vector<platform::Ref<platform::Node>> ofOne, ofSeveral;
    platform::Ref<PlayerProfilePic> picture; // whom he played, if it was one match
    platform::Ref<class EndedMatchLine> lineTemplate;
    float most = 0; // how high the list may be
};

class EndedMatchLine : public platform::Component {
public:
    static void Describe(platform::Description& d);
    platform::Task<void> Load(Match match);

private:
    platform::Ref<PlayerProfilePic> picture;
    platform::Ref<platform::Text> nameText, resultText;
};

} // namespace client

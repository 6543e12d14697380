#pragma once

#include "match/rules/Match.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/scene/Signal.h"
#include "services/social/PlayerProfile.h"

namespace client {

class EndTurnVideo;
class PlayerProfilePic;

/// A row that suggests a match against a bot, on a board of one size.
class BotMatchListItem : public platform::Component {
public:
    std::function<void(std::int64_t bot, const std::string& difficulty)> OnPlay;
    void Setup(const PlayerProfile* profile, std::string difficulty);

    static void Describe(platform::Description& d);

private:
    void OnPlayClicked();

    platform::Ref<PlayerProfilePic> playerProfile;
    platform::Ref<platform::Text> playerNameLabel;
    platform::Ref<platform::Image> difficultyImage;
    std::int64_t bot = 0;
    std::string difficulty;
};

/// Suggests bots to play with while the player waits for the opponent. The suggestions stay the same for a whole turn.
/// They are shown only in an experiment.
class BotMatchList : public platform::Component {
public:
    platform::Signal<MatchExit> exitChosen;
    void Setup(const Match& match);

    static void Describe(platform::Description& d);

private:
    platform::Task<void> ShowBots(std::vector<std::int64_t> bots);
    platform::DetachedTask<void> BeginPlayBot(std::int64_t bot, std::string difficulty);
    void OnLobbyClicked() { exitChosen(MatchExit::Lobby); }

    std::vector<platform::Ref<BotMatchListItem>> botMatchListItems;
    platform::Ref<EndTurnVideo> Video;
    int lastSeed = 0;
    bool isBeginning = false;
};

} // namespace client

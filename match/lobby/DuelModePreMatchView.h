#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/ScreenView.h"
#include "ui/widgets/AnimatedTextLabel.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class PlayerProfilePic;

/// Shows changing player pictures until an opponent is found. Then shows the opponent and opens the board.
class OpponentSearch : public platform::Component {
public:
    /// Sent if no match could be started. Not sent after Stop.
    platform::Signal<> failed;

    void Begin();
    /// Stops the search. If a match has begun meanwhile, it stays in the player's list.
    void Stop();

    static void Describe(platform::Description& d);

private:
    platform::Task<void> FindOpponent();
    platform::Task<void> ShowOpponent(std::string matchId);
    platform::Task<void> AnimatePictures();
    platform::Task<void> AnimateDots();
    void StopSearching();

    platform::Ref<platform::Text> searchingText, myName, theirName;
    platform::Ref<StateSwitch> theirProfileSwitch; // states: search, found
    platform::Ref<StateSwitch> textSwitch;         // states: search, found, start
    platform::Ref<PlayerProfilePic> myProfile, theirProfile;
    platform::Ref<platform::Node> searchingProfile1, searchingProfile2;
    platform::Ref<AnimatedTextLabel> matchStartText;
    bool isSearching = false;
};

/// Shows the search for the opponent of a duel.
class DuelModePreMatchView : public ScreenView {
public:
    static constexpr const char* ScreenId = "DuelModePregame";

    void Init(BaseScene& scene, std::string id) override;
    void OnShowing(bool back) override;
    void CleanUp() override;

    static void Describe(platform::Description& d);

private:
    platform::Ref<platform::Text> headerText;
    platform::Ref<platform::Image> headerIcon;
    platform::Ref<OpponentSearch> Search;
};

} // namespace client

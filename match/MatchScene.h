#pragma once

#include "match/Match.h"
#include "ui/BaseScene.h"

namespace client {

class QuibbletsGameboard;

/// The scene in which matches are played: the one that was left, else a new one, and the next when it is over. Leads
/// back home.
class MatchScene : public BaseScene {
public:
    static constexpr const char* Name = "MatchScene";

    platform::Task<void> Setup(std::shared_ptr<BaseSceneArguments> arguments) override;
    platform::Task<void> OnDisplayed() override;
    platform::Task<void> CleanUp() override;
    void OnEscapePressed() override;

    static void Describe(platform::Description& d);

private:
    platform::Task<void> OpenMatch(bool isNew);
    /// To the next match or home, once however often the player asks.
    platform::Task<void> GoOn(bool playAgain);

    platform::Ref<QuibbletsGameboard> Gameboard;
    bool isGoingOn = false;
};

} // namespace client

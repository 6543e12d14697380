#pragma once

#include "app/net/ServiceClient.h"
#include "app/util/Lists.h"
#include "levels/BoardSetup.h"
#include "ui/clues/HintIcons.h"

namespace client {

/// Where every new board comes from: one chosen by hand for a newcomer, one of those that came with the game, or, once
/// that feature is open, one of the service's.
class LevelCreatorManager : public platform::Object {
public:
    explicit LevelCreatorManager(std::function<ServiceCaller()> caller, Random random = {})
        : caller(std::move(caller)), random(std::move(random)) {
        HintIcons::Current = icons;
    }

    /// A match between two people. Boards that either has had lately come only when there is no other.
    platform::Task<std::optional<game::QuibbletGameState>>
    CreateLevel(game::BoardSetup setup, std::vector<std::string> recentLevels, std::string locale, bool isInvite);
    /// A match against the computer. It avoids the boards that were played lately on this device.
    platform::Task<std::optional<game::QuibbletGameState>> CreatePracticeLevel(game::BoardSetup setup,
                                                                               std::string locale, std::string theme);
    /// A crossword for one.
    platform::Task<std::optional<game::SoloQuibbletGameState>> CreateSoloLevel(std::string difficulty,
                                                                               std::string locale);

private:
    platform::Task<std::optional<game::QuibbletGameState>> Create(std::string kind, game::BoardSetup setup,
                                                                  std::vector<std::string> recentLevels,
                                                                  std::string locale, std::string theme,
                                                                  bool isForNewcomers);

    std::shared_ptr<HintIcons> icons = std::make_shared<HintIcons>(); // of all boards
    std::function<ServiceCaller()> caller;                            // asked each time: tokens end
    Random random;
};

/// The boards that were begun last on this device, the newest first.
std::vector<std::string> RecentLevels();
void RememberLevel(const std::string& levelId);

} // namespace client

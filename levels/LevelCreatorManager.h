#pragma once

#include "app/net/ServiceClient.h"
#include "app/util/Lists.h"
#include "levels/BoardSetup.h"
#include "ui/clues/HintIcons.h"

namespace client {

class LevelCreatorManager : public platform::Object {
public:
    explicit LevelCreatorManager(std::function<ServiceCaller()> caller, Random random = {})
        : caller(std::move(caller)), random(std::move(random)) {
        HintIcons::Current = icons;
    }

    /// Creates the board of an online match. If `isInvite` is true, does not use the special boards for new players.
    platform::Task<std::optional<game::QuibbletGameState>>
    CreateLevel(game::BoardSetup setup, std::vector<std::string> recentLevels, std::string locale, bool isInvite);
    /// Creates a board for a match against the computer. Avoids the recent boards of this device.
    platform::Task<std::optional<game::QuibbletGameState>> CreatePracticeLevel(game::BoardSetup setup,
                                                                               std::string locale, std::string theme);
    platform::Task<std::optional<game::SoloQuibbletGameState>> CreateSoloLevel(std::string difficulty,
                                                                               std::string locale);

private:
    platform::Task<std::optional<game::QuibbletGameState>> Create(std::string logPrefix, game::BoardSetup setup,
                                                                  std::vector<std::string> recentLevels,
                                                                  std::string locale, std::string theme,
                                                                  bool mayUseNewcomerBoards);

    std::shared_ptr<HintIcons> icons = std::make_shared<HintIcons>(); // pictures of clues, shared by all boards
    std::function<ServiceCaller()> caller; // called for each request, since it returns the current access tokens
    Random random;
};

/// Returns the ids of the levels that were last begun on this device, the newest first.
std::vector<std::string> RecentLevels();
void RememberLevel(const std::string& levelId);

} // namespace client

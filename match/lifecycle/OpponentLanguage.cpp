#include "match/lifecycle/OpponentLanguage.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "match/lifecycle/OpponentName.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

OpponentLanguage::OpponentLanguage(const Match& match) : playerTexts(ServiceLocator::LocalizationManager) {
    const PlayerProfile* opponent = FindOpponentProfile(match);
    if (!playerTexts || !opponent || opponent->Language.empty() || !ServiceLocator::Preferences ||
        opponent->Language == ServiceLocator::Preferences->Locale())
        return;
    static std::map<std::string, std::shared_ptr<ILocalizationManager>> loadedTexts;
    auto& opponentTexts = loadedTexts[opponent->Language];
    if (!opponentTexts) opponentTexts = std::make_shared<EditorLocalizationManager>(opponent->Language);
    ServiceLocator::LocalizationManager = opponentTexts;
}

OpponentLanguage::~OpponentLanguage() { ServiceLocator::LocalizationManager = playerTexts; }

} // namespace client

#include "match/lifecycle/OpponentWords.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "match/lifecycle/OpponentName.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

OpponentWords::OpponentWords(const Match& match) : ours(ServiceLocator::LocalizationManager) {
    const PlayerProfile* opponent = FindOpponentProfile(match);
    if (!ours || !opponent || opponent->Language.empty() || !ServiceLocator::Preferences ||
        opponent->Language == ServiceLocator::Preferences->Locale())
        return;
    static std::map<std::string, std::shared_ptr<ILocalizationManager>> read;
    auto& theirs = read[opponent->Language];
    if (!theirs) theirs = std::make_shared<EditorLocalizationManager>(opponent->Language);
    ServiceLocator::LocalizationManager = theirs;
}

OpponentWords::~OpponentWords() { ServiceLocator::LocalizationManager = ours; }

} // namespace client

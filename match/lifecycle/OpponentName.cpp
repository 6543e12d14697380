#include "match/lifecycle/OpponentName.h"

#include "app/ServiceLocator.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/Loc.h"

namespace client {

const PlayerProfile* FindOpponentProfile(const Match& match) {
    return match.IsPractice || !ServiceLocator::Social ? nullptr
                                                       : ServiceLocator::Social->GetCachedProfile(match.OpponentId());
}

std::string GetOpponentName(const Match& match) {
    if (match.IsPractice) return match.OpponentName.empty() ? Loc::alize("bot_name") : match.OpponentName;
    if (match.Players.size() < 2) return Loc::alize("WaitingForMatch");
    const PlayerProfile* profile = FindOpponentProfile(match);
    return profile ? GetDisplayName(*profile) : Loc::alize("UnknownPlayer");
}

} // namespace client

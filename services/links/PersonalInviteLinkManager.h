#pragma once

#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// The player's own link from now on.
PlayerCommand CreateSaveInviteLinkCommand(std::string uniqueId, Time expires);

} // namespace game

namespace client {

/// Each player has one link that leads others to him, and the words to send it with.
class PersonalInviteLinkManager : public platform::Object {
public:
    /// Where links to the game begin while the service is on this very machine.
    static constexpr const char* HostName = "https://play.tarnwick.example/";
    /// And else at the service, which players elsewhere reach, too.
    static std::string LinkOrigin();
    // By which way an invitation goes: the last letter of its link.
    static constexpr char SourceEmail = 'e', SourceSMS = 'p', SourceCopy = 'c', SourceShare = 's';

    /// Makes the link ready for whoever is offered to send it; others get one when they want to.
    void Init();
    /// Whether a new link was asked for.
    platform::Task<bool> GenerateInviteLinkIfRequired();
    static bool HasShareableLink();

    /// What analytics calls the way.
    static const char* LongSource(char source);
    /// The invitation for one way, counted as sent. Other words than the usual may use {clickUrl} and {screenName},
    /// too.
    static std::string GetShareBody(char source, bool html = false, std::optional<game::LocalizationKey> words = {});
};

void RegisterInviteLinks(Features& features);

} // namespace client

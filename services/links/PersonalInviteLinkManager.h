#pragma once

#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// Creates a command that stores the player's own invitation link.
PlayerCommand CreateSaveInviteLinkCommand(std::string uniqueId, Time expires);

} // namespace game

namespace client {

/// The player's own invitation link, and the texts of invitations.
class PersonalInviteLinkManager : public platform::Object {
public:
    /// The beginning of invitation links if the service has no public address.
    static constexpr const char* HostName = "https://play.tarnwick.example/";
    /// Returns the service's URL if other players can reach it, otherwise `HostName`.
    static std::string LinkOrigin();
    // The ways of sending an invitation. The letter is appended to the link in the invitation.
    static constexpr char SourceEmail = 'e', SourceSMS = 'p', SourceCopy = 'c', SourceShare = 's';

    /// Requests a link if the invitation feature is unlocked and the player has no valid link.
    void Init();
    /// Requests a link if the player has no valid one. Returns whether a new link was requested.
    platform::Task<bool> GenerateInviteLinkIfRequired();
    static bool HasShareableLink();

    /// Returns the name of a source for analytics, such as "email".
    static const char* NameOfSource(char source);
    /// Returns the text of an invitation. Also reports to analytics and to the service that the invitation was sent.
    static std::string GetShareBody(char source, bool html = false, std::optional<game::LocalizationKey> textKey = {});
};

void RegisterInviteLinks(Features& features);

} // namespace client

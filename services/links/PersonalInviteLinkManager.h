#pragma once

#include "state/Commands.h"
#include "ui/Features.h"

namespace game {

/// Stores the player's own invitation link.
PlayerCommand CreateSaveInviteLinkCommand(std::string uniqueId, Time expires);

} // namespace game

namespace client {

/// The player's invitation link, and the texts to send it with.
class PersonalInviteLinkManager : public platform::Object {
public:
    /// Beginning of invitation links, if only this machine can reach the service.
    static constexpr const char* HostName = "https://play.tarnwick.example/";
    /// Returns the service's URL if other players can reach it, otherwise `HostName`.
    static std::string LinkOrigin();
    // How an invitation is sent: the last letter of its link.
    static constexpr char SourceEmail = 'e', SourceSMS = 'p', SourceCopy = 'c', SourceShare = 's';

    /// Creates the link early for players who see the invitation feature. Others get one when they need it.
    void Init();
    /// Returns whether a new link was requested.
    platform::Task<bool> GenerateInviteLinkIfRequired();
    static bool HasShareableLink();

    /// The source's name in analytics.
    static const char* NameOfSource(char source);
    /// Returns the invitation text for a source, and counts it as sent. Custom `textKey` may contain {clickUrl} and
    /// {screenName}.
    static std::string GetShareBody(char source, bool html = false, std::optional<game::LocalizationKey> textKey = {});
};

void RegisterInviteLinks(Features& features);

} // namespace client

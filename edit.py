import sys
root=sys.argv[1]
def edit(p, *pairs):
    s=open(root+p).read()
    for a,b in pairs:
        assert a in s, (p,a)
        s=s.replace(a,b,1)
    open(root+p,'w').write(s)
edit('services/social/SocialManager.h',
 ('''    /// After a new picture was uploaded''','''    /// Links the player with his account at the social network, which brings his friends of there.
    platform::Task<int> ConnectNetwork(std::string authToken, std::int64_t networkId, bool isConfirmed);
    /// After a new picture was uploaded'''),
 ('''private:
    /// Sends a change''','''    std::shared_ptr<PushNotificationManager> PushNotifs; ///< none while offline

private:
    void AddFriends(const json::array* profiles);
    /// Sends a change'''),
 ('''/// What the game tells of its player''','''class PushNotificationManager;

/// What the game tells of its player'''))
edit('services/social/SocialManager.cpp',
 ('''    if (const json::array* list = SafeGetList(initAnswer, "Friends"))
        for (const json::value& entry : *list)
            if (auto found = PlayerProfile::ParseValid(&entry); found && !IsFriend(found->PlayerId)) {
                friends.push_back(found->PlayerId);
                cachedProfiles[found->PlayerId] = std::move(*found);
            }
    co_return ServiceError::OK;
}
''','''    AddFriends(SafeGetList(initAnswer, "Friends"));
    co_return ServiceError::OK;
}

void SocialManager::AddFriends(const json::array* profiles) {
    for (const json::value& entry : profiles ? *profiles : json::array())
        if (auto found = PlayerProfile::ParseValid(&entry)) {
            if (!IsFriend(found->PlayerId)) friends.push_back(found->PlayerId);
            cachedProfiles[found->PlayerId] = std::move(*found);
        }
}
'''),
 ('''Task<int> SocialManager::UpdateProfilePicture(''','''Task<int> SocialManager::ConnectNetwork(std::string authToken, std::int64_t networkId, bool isConfirmed) {
    if (isOffline) co_return ServiceError::RequestTimedOutErrorCode;
    const ServiceAnswer answer = co_await PostCommand("SocialNetwork", {{"Facebook",
                                                                         {{"AuthToken", authToken},
                                                                          {"FacebookUserId", networkId},
                                                                          {"Confirm", isConfirmed},
                                                                          {"IsSimulator", false}}}});
    if (!answer.Successful) co_return answer.ErrorCode;
    if (SafeGetBool(answer.Members, "RequiresConfirm")) co_return ServiceError::OK; // nothing has changed yet
    if (auto profile = PlayerProfile::ParseValid(answer.Members.if_contains("NewProfile")))
        UpdateMyProfile(std::move(*profile));
    AddFriends(SafeGetList(answer.Members, "NewFriends"));
    co_return ServiceError::OK;
}

Task<int> SocialManager::UpdateProfilePicture('''))
edit('services/social/PlayerProfile.h',('bool IsBot = false, IsDeleted = false,','bool IsLinkedToSocialNetwork = false;\n    bool IsBot = false, IsDeleted = false,'))
edit('services/social/PlayerProfile.cpp',('''    profile.ClaimableInstall''','''    if (const json::object* networks = SafeGetDict(members, "SocialNetworkSettings"))
        profile.IsLinkedToSocialNetwork = SafeGetDict(*networks, "FacebookSettings");
    profile.ClaimableInstall'''))

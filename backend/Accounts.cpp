// Accounts, their credentials, and new passwords.
#include "backend/Accounts.h"

#include "backend/Names.h"
#include "backend/Participants.h"
#include "backend/Profiles.h"
#include "backend/Teams.h"
#include "backend/Tokens.h"

namespace backend {

namespace {

/// Kinds of credentials. A new password turns the account's device keys into `RevokedDevice`. These keys never allow a
/// sign-in again. The service keeps them only to tell the devices why their sign-in fails.
enum CredentialKind : Int { Device = 1, Email = 2, Apple = 3, Google = 4, Facebook = 5, RevokedDevice = 100 };

struct Credential {
    Int kind = 0;
    std::string key, password;
};

std::vector<Credential> SentCredentials(const Call& call) {
    std::vector<Credential> credentials;
    const auto add = [&](const json::object& entry) {
        credentials.push_back(
            {NumberOf(entry, "credentialType"), TextOf(entry, "credentialKey"), TextOf(entry, "credentialValue")});
        if (Credential& last = credentials.back(); last.kind == Email)
            std::ranges::transform(last.key, last.key.begin(), [](unsigned char c) { return std::tolower(c); });
    };
    const json::value* sentCredentials = call.body.if_contains("credentials");
    if (sentCredentials && sentCredentials->is_object()) add(sentCredentials->get_object());
    if (sentCredentials && sentCredentials->is_array())
        for (const json::value& entry : sentCredentials->get_array())
            if (entry.is_object() && credentials.size() < 8) add(entry.get_object());
    return credentials;
}

std::optional<Id> OwnerOf(const Call& call, Int kind, std::string_view key) {
    return call.Data().Find<Id>("SELECT account FROM credential WHERE kind = ? AND key = ?", kind, key);
}

/// Whether this is an email address. It becomes the recipient of a mail, so it must not contain characters with a
/// special meaning in mail headers.
bool IsEmailAddress(std::string_view text) {
    const auto at = text.find('@');
    return at != std::string_view::npos && at > 0 && at + 1 < text.size() && text.size() <= 254 &&
           text.find('@', at + 1) == std::string_view::npos && std::ranges::all_of(text, [](unsigned char c) {
               return std::isalnum(c) || c >= 0x80 || std::string_view("@.-_+!#$%&'*/=?^`{|}~").contains(char(c));
           });
}

/// Returns why a new password is not allowed; none if it is allowed. The game checks the same rules.
std::optional<Refusal> PasswordError(std::string_view newPassword) {
    if (newPassword.empty()) return Refusal::NoPassword;
    const bool isWeak =
        Utf16Length(newPassword) < Limits::MinPasswordLength || newPassword.contains(Limits::ForbiddenPasswordWord);
    return isWeak ? std::optional(Refusal::BadPassword) : std::nullopt;
}

/// Checks an account's password. After five wrong guesses, it checks only one guess per minute. The first three guesses
/// from each client address are exempt, so that an attacker with another address cannot lock the player out.
ChangeResult CheckPassword(const Call& call, Id account, std::string_view sentPassword, std::string_view passwordHash) {
    constexpr int freeGuesses = 5, freeGuessesPerAddress = 3;
    constexpr std::size_t maxAddresses = 33; // with more addresses, `freeGuessesPerAddress` no longer applies
    constexpr Int retryDelay = 60;
    auto& guesses = call.context.passwordGuesses[account];
    int& wrongByAddress = guesses.wrongByAddress[std::string(call.clientAddress)];
    const bool addressHasFreeGuess = !call.clientAddress.empty() && wrongByAddress < freeGuessesPerAddress &&
                                     guesses.wrongByAddress.size() <= maxAddresses;
    const bool hasFreeGuess = guesses.wrong < freeGuesses || addressHasFreeGuess;
    if (!hasFreeGuess && call.Now() < guesses.lastTime + retryDelay) return Refuse(Refusal::Unknown);
    if (!PasswordMatches(sentPassword, passwordHash)) {
        ++guesses.wrong;
        ++wrongByAddress;
        guesses.lastTime = call.Now();
        return Refuse(Refusal::AccountNotFound);
    }
    call.context.passwordGuesses.erase(account);
    return account;
}

ChangeResult Attach(const Call& call, Id account, const Credential& credential) {
    if (credential.key.empty() || credential.key.size() > 254)
        return Refuse(credential.kind == Email ? Refusal::NoEmail : Refusal::Unknown);
    if (const auto owner = OwnerOf(call, credential.kind, credential.key)) {
        // The credential may already belong to this account, because a client repeats the request if the response was
        // lost. The request then succeeds. For an email address, the password must be right, too.
        const auto password = call.Data().Find<std::string>(
            "SELECT password FROM credential WHERE kind = ? AND key = ?", credential.kind, credential.key);
        if (*owner == account &&
            (credential.kind != Email || CheckPassword(call, account, credential.password, *password)))
            return account;
        return Refuse(credential.kind == Email ? Refusal::EmailTaken : Refusal::Unknown);
    }
    // Rejects a device key that a password change has revoked. Another device may still have this key, and could sign
    // in to the account with it.
    if (credential.kind == Device && OwnerOf(call, RevokedDevice, credential.key)) return Refuse(Refusal::Unknown);
    const bool isEmail = credential.kind == Email;
    if (isEmail && !IsEmailAddress(credential.key)) return Refuse(Refusal::BadEmail);
    if (const auto error = isEmail ? PasswordError(credential.password) : std::nullopt) return Refuse(*error);
    // Allows one email address per account. Otherwise, a thief with a stolen device could add an address, and could
    // still sign in after the owner has changed the password.
    if (isEmail &&
        call.Data().Find<Id>("SELECT id FROM credential WHERE account = ? AND kind = ?", account, Int(Email)))
        return Refuse(Refusal::Unknown);
    constexpr Int maxCredentials = 1000; // maximum per account, since each sign-in returns all of them
    if (call.Data().Find<Int>("SELECT COUNT(*) FROM credential WHERE account = ?", account) >= maxCredentials)
        return Refuse(Refusal::Unknown);
    call.Data().Run("INSERT INTO credential (account, kind, key, password, email) VALUES (?, ?, ?, ?, ?)", account,
                    credential.kind, credential.key, isEmail ? HashPassword(credential.password) : "",
                    isEmail ? credential.key : "");
    return account;
}

/// Creates an account and returns its id. The account's tokens contain its generation, which begins at a random number.
/// After a backup is restored, a new account may get the id of a lost account. The random number keeps the tokens of
/// the lost account invalid.
Id NewAccount(const Call& call) {
    call.Data().Run("INSERT INTO account (generation, expires) VALUES (?, ?)", Int(std::random_device()() >> 1),
                    ServiceContext::DeviceNow() + call.context.settings.tokenLife);
    return call.Data().LastId();
}

Id ExtendTokens(const Call& call, Id account) {
    call.Data().Run("UPDATE account SET expires = ? WHERE id = ?",
                    ServiceContext::DeviceNow() + call.context.settings.tokenLife, account);
    return account;
}

/// Creates the account's player for this app, unless there is one or the account has too many players.
void EnsurePlayer(const Call& call, Id account) {
    const auto existingPlayer =
        call.Data().Find<Id>("SELECT id FROM player WHERE account = ? AND app = ?", account, call.app);
    constexpr Int maxPlayers = 3; // maximum per account; more players could bypass limits that apply per player
    if (existingPlayer || call.Data().Find<Int>("SELECT COUNT(*) FROM player WHERE account = ?", account) >= maxPlayers)
        return;
    call.Data().Run("INSERT INTO player (account, app, name, platform, app_version, seen) VALUES (?, ?, '', ?, ?, ?)",
                    account, call.app, call.Text("platform"), call.Text("appVersion"), call.Now());
    const Id player = call.Data().LastId();
    constexpr const char* animals[] = {"Fox", "Bear", "Cat", "Frog", "Owl", "Panda", "Rabbit"}; // selectable avatars
    call.Data().Run("UPDATE player SET name = ?, avatar = ? WHERE id = ?", fmt::format("Player{}", player),
                    fmt::format("Avatar:{}", animals[std::size_t(player) % std::size(animals)]), player);
    call.Data().Run("INSERT INTO install (player, at) VALUES (?, ?)", player, call.Now());
}

json::object DescribeAccount(const Call& call, Id account) {
    const auto [generation, expires] =
        call.Data().Find<Int, Int>("SELECT generation, expires FROM account WHERE id = ?", account).value();
    json::array players, credentials;
    for (const auto& [player, app] : call.Data().All<Id, Id>(
             "SELECT id, app FROM player WHERE account = ? ORDER BY app = ? DESC", account, call.app))
        players.push_back({{"GameAccountId", player},
                           {"sessionToken", PlayerToken(call.context, player, generation)},
                           {"AppId", app}});
    for (const auto& [id, kind, key, email, isVerified] : call.Data().All<Id, Int, std::string, std::string, bool>(
             "SELECT id, kind, key, email, verified FROM credential WHERE account = ? AND kind <> ? ORDER BY id",
             account, Int(RevokedDevice)))
        credentials.push_back({{"credentialId", id},
                               {"credentialKey", key},
                               {"verified", isVerified},
                               {"credentialType", kind},
                               {"associatedEmail", email}});
    return {{"AccountId", account},
            {"sessionToken", AccountToken(call.context, account, generation)},
            {"sessionTokenExpires", expires},
            {"gameAccounts", std::move(players)},
            {"credentials", std::move(credentials)}};
}

Answer AnswerAccount(const Call& call, Id account) { return json::object{{"Account", DescribeAccount(call, account)}}; }

/// Whether the service can check the credential itself. Accounts of Apple, Google and Facebook have actions of their
/// own, which require a token.
bool IsCheckedByService(const Credential& credential) { return credential.kind == Device || credential.kind == Email; }

ChangeResult CreateAccount(const Call& call) {
    const auto credentials = SentCredentials(call);
    const auto device = std::ranges::find(credentials, Device, &Credential::kind);
    if (device == credentials.end() || device->key.size() < 16) return Refuse(Refusal::Unknown);
    if (!std::ranges::all_of(credentials, &IsCheckedByService)) return Refuse(Refusal::Unknown);
    // Clients create a new key for each account. If the key is already known, this is a retry whose first response was
    // lost.
    if (const auto owner = OwnerOf(call, Device, device->key)) return *owner;
    const Id account = NewAccount(call);
    for (const Credential& credential : credentials)
        if (const ChangeResult attached = Attach(call, account, credential); !attached) return attached;
    EnsurePlayer(call, account);
    return account;
}

bool IsDeleted(const Call& call, Id account) {
    return call.Data().Find<Int>("SELECT deleted FROM account WHERE id = ?", account) != 0;
}

/// Returns the reason why a sign-in with an unknown credential fails.
Refusal SignInError(const Call& call, const Credential& sent) {
    if (sent.kind == Email) return Refusal::UnknownEmail;
    const auto revokedAccount = OwnerOf(call, RevokedDevice, sent.key);
    if (!revokedAccount) return Refusal::AccountNotFound;
    return IsDeleted(call, *revokedAccount) ? Refusal::AccountDeleted : Refusal::PasswordChanged;
}

ChangeResult Login(const Call& call) {
    const auto credentials = SentCredentials(call);
    if (credentials.empty()) return Refuse(Refusal::AccountNotFound);
    const Credential& sent = credentials.front();
    if (!IsCheckedByService(sent)) return Refuse(Refusal::AccountNotFound);
    const auto found = call.Data().Find<Id, std::string>(
        "SELECT account, password FROM credential WHERE kind = ? AND key = ?", sent.kind, sent.key);
    if (!found) return Refuse(SignInError(call, sent));
    const auto& [account, password] = *found;
    if (sent.kind == Email)
        if (const ChangeResult checked = CheckPassword(call, account, sent.password, password); !checked)
            return checked;
    if (IsDeleted(call, account)) return Refuse(Refusal::AccountDeleted);
    EnsurePlayer(call, account);
    return ExtendTokens(call, account);
}

ChangeResult RefreshAccount(const Call& call) {
    EnsurePlayer(call, call.caller.account);
    return ExtendTokens(call, call.caller.account);
}

ChangeResult AttachCredentials(const Call& call) {
    const auto credentials = SentCredentials(call);
    if (credentials.empty() || !IsCheckedByService(credentials.front())) return Refuse(Refusal::Unknown);
    return Attach(call, call.caller.account, credentials.front());
}

/// Revokes all tokens of the account. Until its devices sign in again, they can no longer save.
void RevokeTokens(const Call& call, Id account) {
    call.Data().Run("UPDATE account SET generation = generation + 1 WHERE id = ?", account);
    // Ends the sessions, so that uploads with signed URLs are refused.
    call.Data().Run("UPDATE player SET session = '' WHERE account = ?", account);
    for (const Id player : call.Data().All<Id>("SELECT id FROM player WHERE account = ?", account))
        call.context.notifications.push_back({.to = player, .endsSession = true});
}

constexpr Int resetLinkSeconds = 60 * 60;

/// Returns whether another password mail may be sent to the account. If so, counts the mail. The limits keep the
/// service from sending too many mails. After six mails in a day, an account gets at most one an hour, since the link
/// in each mail is valid for an hour.
bool TakeMailQuota(const Call& call, Id account) {
    constexpr std::size_t mailsBeforeHourlyLimit = 6, maxNewAccountMailsPerDay = 20;
    constexpr Int maxUnverifiedMailsPerClient = 50;
    const Int now = ServiceContext::DeviceNow();
    const auto recentMails = [&](Id key) -> std::vector<Int>& {
        std::vector<Int>& sendTimes = call.context.passwordMails[key];
        std::erase_if(sendTimes, [&](Int sendTime) { return sendTime <= now - day || sendTime > now; });
        return sendTimes;
    };
    std::vector<Int>&accountMails = recentMails(account), &newAccountMails = recentMails(0);
    // Mails to unverified addresses are also limited per client address. Otherwise an attacker could create many
    // accounts with the addresses of strangers, wait a day until the limit for new accounts no longer applies, and then
    // send a mail to each of them.
    const bool isUnverified = !call.Data().Find<Id>(
        "SELECT id FROM credential WHERE account = ? AND kind = ? AND verified = 1", account, Int(Email));
    const bool isNew = call.Data()
                           .Find<Int>("SELECT 1 FROM player p JOIN install i ON i.player = p.id WHERE p.account = ? "
                                      "AND i.at > ? LIMIT 1",
                                      account, call.Now() - day)
                           .has_value();
    if (!accountMails.empty() &&
        accountMails.back() > now - (accountMails.size() < mailsBeforeHourlyLimit ? minute : resetLinkSeconds))
        return false;
    if (isNew && newAccountMails.size() >= maxNewAccountMailsPerDay) return false;
    if (isUnverified && !call.context.unverifiedMails.Take(call.clientAddress, 1, maxUnverifiedMailsPerClient))
        return false;
    accountMails.push_back(now);
    if (isNew) newAccountMails.push_back(now);
    return true;
}

/// Sends a mail with a link for a new password. The answer does not reveal whether the address is known.
ChangeResult ResetPassword(const Call& call) {
    std::string email = call.Text("email");
    std::ranges::transform(email, email.begin(), [](unsigned char c) { return std::tolower(c); });
    const auto account = OwnerOf(call, Email, email);
    if (!account || !TakeMailQuota(call, *account)) return 0;
    const std::string token = fmt::format("{}-{}", *account, NewKey()), hash = call.context.signer.Sign(token);
    call.Data().Run("INSERT OR REPLACE INTO password_reset (account, digest, expires) VALUES (?, ?, ?)", *account,
                    Sha256(token), ServiceContext::DeviceNow() + resetLinkSeconds);
    const std::string baseUrl =
        call.context.settings.publicName.empty() ? "https://play.tarnwick.example" : call.context.ServiceUrl("http");
    call.context.AddToOutbox(
        {{"Kind", "ResetPassword"},
         {"To", email},
         {"Link", fmt::format("{}/?AppAction=ConfirmResetPassword&token={}&hash={}", baseUrl, token, hash)}});
    return *account;
}

/// Replaces the key that all devices of an account share. The other devices need the new password to get it.
void RenewDeviceKey(const Call& call, Id account) {
    std::string key = NewKey();
    for (const std::size_t dashPosition : {20, 16, 12, 8})
        key.insert(dashPosition, "-"); // the format of a GUID, as in the keys that the game creates
    call.Data().Run("UPDATE credential SET kind = ? WHERE account = ? AND kind = ?", Int(RevokedDevice), account,
                    Int(Device));
    call.Data().Run("INSERT INTO credential (account, kind, key) VALUES (?, ?, ?)", account, Int(Device), key);
}

ChangeResult ChangePassword(const Call& call) {
    const std::string token = call.Text("token"), password = call.Text("password");
    if (const auto error = PasswordError(password)) return Refuse(*error);
    if (!call.context.signer.IsSigned(token, call.Text("hash"))) return Refuse(Refusal::PasswordLinkExpired);
    const auto account = call.Data().Find<Id>("SELECT account FROM password_reset WHERE digest = ? AND expires > ?",
                                              Sha256(token), ServiceContext::DeviceNow());
    if (!account) return Refuse(Refusal::PasswordLinkExpired);
    call.Data().Run("DELETE FROM password_reset WHERE account = ?", *account);
    call.context.passwordGuesses.erase(*account);
    call.Data().Run("UPDATE credential SET password = ?, verified = 1 WHERE account = ? AND kind = ?",
                    HashPassword(password), *account, Int(Email));
    RenewDeviceKey(call, *account);
    RevokeTokens(call, *account);
    EnsurePlayer(call, *account);
    return ExtendTokens(call, *account);
}

/// Returns the account after a change of password. If the client repeats the request, the service runs only this
/// function again. So it checks the password, which may have been changed once more since then.
Answer AnswerNewPassword(const Call& call, Id account) {
    const auto password = call.Data().Find<std::string>(
        "SELECT password FROM credential WHERE account = ? AND kind = ?", account, Int(Email));
    if (!password || !PasswordMatches(call.Text("password"), *password)) return Refuse(Refusal::PasswordLinkExpired);
    return AnswerAccount(call, account);
}

/// Signs in with an account of Apple, Google or Facebook. If this account is not linked yet, links it to the caller's
/// account. The service cannot check the tokens of these providers. So this only works in trials, with simulated
/// tokens.
Action ProviderSignIn(CredentialKind kind) {
    const auto change = [kind](const Call& call) -> ChangeResult {
        const std::string token = call.Text("AuthToken");
        if (!call.context.settings.isTrial || !token.starts_with("test:")) return Refuse(Refusal::AccountNotFound);
        if (const auto owner = OwnerOf(call, kind, token)) {
            if (IsDeleted(call, *owner)) return Refuse(Refusal::AccountDeleted);
            EnsurePlayer(call, *owner);
            return ExtendTokens(call, *owner);
        }
        return Attach(call, call.caller.account, {kind, token, {}});
    };
    const auto answer = [](const Call& call, Id account) -> Answer {
        return json::object{{"NewAccount", false}, {"Account", DescribeAccount(call, account)}};
    };
    return {Needs::Player, change, answer, true};
}

/// Deletes the player's data. Device keys stay, so that the game can say at its next start that the account was
/// deleted. Requires the password, if there is one, because the device may be stolen.
ChangeResult DeleteAccount(const Call& call) {
    Database& data = call.Data();
    const Id account = call.caller.account;
    if (const auto passwordHash = data.Find<std::string>(
            "SELECT password FROM credential WHERE account = ? AND kind = ?", account, Int(Email)))
        if (const ChangeResult checked = CheckPassword(call, account, call.Text("Password"), *passwordHash); !checked)
            return checked;
    data.Run("DELETE FROM room_message WHERE room = ?1 AND json_extract(message, '$.SentBy') = ?2",
             TeamRoom(TeamOf(data, call.caller.player)), call.caller.player);
    LeaveTeamForGood(call);
    ConcedeAllMatches(call);
    for (const Id player : data.All<Id>("SELECT id FROM player WHERE account = ?", account)) {
        NotifyContacts(call, player);
        data.Run("DELETE FROM blob WHERE owner = ? AND name <> 'MatchState'", player);
        data.Run("DELETE FROM push_token WHERE player = ?", player);
        data.Run("DELETE FROM network_user WHERE player = ?", player);
        data.Run("DELETE FROM rewarded_user WHERE player = ?", player); // contains name and address for payments
        data.Run("DELETE FROM follow WHERE follower = ? OR followed = ?", player, player);
        data.Run("DELETE FROM team_waiting WHERE player = ?", player);
        // Deletes invitations that were not accepted. While an invitation is pending, the receiver's client does not
        // register for a new one.
        data.Run("DELETE FROM invitation WHERE sender = ? AND accepted = 0", player);
        data.Run("DELETE FROM score WHERE player = ?", player); // takes the player off the leaderboards
        data.Run("UPDATE match SET is_waiting = 0 WHERE creator = ? AND is_waiting = 1", player);
        data.Run("UPDATE player SET name = 'Deleted', avatar = 'Avatar:Anon', private_name = '', private_avatar = '', "
                 "meta = '', country = '' WHERE id = ?",
                 player);
    }
    call.context.restartsWiping = true;
    data.Run("DELETE FROM credential WHERE account = ? AND kind NOT IN (?, ?)", account, Int(Device),
             Int(RevokedDevice));
    data.Run("DELETE FROM password_reset WHERE account = ?", account);
    data.Run("UPDATE account SET deleted = ? WHERE id = ?", ServiceContext::DeviceNow(), account);
    RevokeTokens(call, account);
    return account;
}

} // namespace

void AddAccountActions(Actions& actions) {
    actions["Identity/CreateAccount"] = {Needs::NoSignIn, CreateAccount, AnswerAccount, true};
    actions["Identity/Login"] = {Needs::NoSignIn, Login, AnswerAccount, true};
    actions["Identity/RefreshAccount"] = {Needs::Account, RefreshAccount, AnswerAccount};
    actions["Identity/CreateGameAccount"] = {Needs::Account, RefreshAccount, AnswerAccount};
    actions["Identity/AttachCredentials"] = {Needs::Account, AttachCredentials, AnswerAccount};
    actions["Identity/ResetPassword"] = {Needs::NoSignIn, ResetPassword, [](const Call&, Id) -> Answer {
                                             return json::object{{"Hash", ""}, {"Token", ""}};
                                         }};
    actions["Identity/ChangePasswordWithToken"] = {Needs::NoSignIn, ChangePassword, AnswerNewPassword};
    actions["Identity/AppleConnect"] = ProviderSignIn(Apple);
    actions["Identity/GoogleConnect"] = ProviderSignIn(Google);
    actions["Identity/FacebookConnect"] = actions["Identity/FacebookConnectLimited"] = ProviderSignIn(Facebook);
    actions["Identity/DeleteAccount"] = {Needs::Player, DeleteAccount, EmptyAnswer};
    actions["Identity/BindAdId"] = actions["Identity/BindAdvertisingId"] = {Needs::Player, {}, EmptyAnswer};
}

} // namespace backend

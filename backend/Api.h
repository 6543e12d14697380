#pragma once

#include "backend/RuleHistory.h"
#include "backend/Secrets.h"
#include "protocol/Limits.h"
#include "protocol/Refusal.h"

#include <boost/json.hpp>

#include <expected>
#include <functional>

namespace backend {

namespace json = boost::json;

using game::Refusal;
namespace Limits = game::Limits;

struct Settings {
    std::filesystem::path folder;  ///< where the service keeps its data
    std::string publicName;        ///< host name for remote players, who connect with TLS; empty: local players only
    std::filesystem::path content; ///< folder with files that clients may download; empty: none
    json::object discovery;        ///< the game's configuration, which clients download at start
    json::object promoCodes;       ///< rewards by promotion code
    json::object community;        ///< rules and rewards of leagues, events and teams; what is missing is switched off
    std::filesystem::path levels;  ///< folder with boards for clients that request one, by difficulty
    json::object rewarded;         ///< partners' offers and how they are paid out; empty: there are none
    std::string signingSalt;       ///< secret shared with the game, to check signatures of requests; empty: no check
    std::string helpSalt;          ///< secret shared with the game, to sign rewards for help in teams
    bool isOnDemand = false;       ///< stops while no client is connected; this does not extend match deadlines
    std::filesystem::path outbox;  ///< file for mails and push notifications, one per line; empty: they are dropped
    bool isTrial = false;          ///< tests may set the clock, make actions fail and sign in as "test:NAME"
    Int tokenLife = 30 * 24 * 60 * 60;
};

struct Caller {
    Id account = 0, player = 0;
};

/// Maximum number of bytes that the saves from one client address may add to the stored data per day.
constexpr Int dailyBytesPerAddress = 1 << 30;

/// Daily quotas for each client address. Without them, a single client could use up what all players share, such as
/// disk space.
class DailyQuotas {
public:
    /// Uses `amount` of the client's daily quota, which is `limit`. Returns false if too little is left. Clients with
    /// an unknown address have no limit.
    bool Take(std::string_view clientAddress, Int amount, Int limit);

private:
    Int today = 0;
    std::map<std::string, Int> usedByAddress;
};

/// A notification for a connected player, or for everybody in a chat room if `to` is 0.
struct Notification {
    Id to = 0;
    json::object message;
    std::string roomToLeave;  ///< a chat room that the player has to leave; empty: none
    bool endsSession = false; ///< the session has ended: closes the player's connections
};

/// The state that the handlers of all requests share.
struct ServiceContext {
    static constexpr std::string_view signingKey = "signing key";

    explicit ServiceContext(Settings settings);

    /// Returns the game's time as a Unix time in seconds. Tests can make it differ from the device's time.
    Int Now() const { return DeviceNow() + clockOffset; }
    static Int DeviceNow();
    /// A clock that stands still during long interruptions of the service, so that recorded requests do not expire in
    /// that time.
    Int UptimeClock() const { return DeviceNow() - downTime; }
    /// Sets the service's clock, so that the results of tests do not depend on the date.
    static void SetTestDate(Int now);
    /// Stores the rules of events, leagues and partners' offers that the service's owner has changed in `settings`. A
    /// running event or season keeps its old rules; the next one gets the new ones.
    void AdoptRules() { ruleHistory.Adopt(settings, data, Now()); }
    std::string EnsureSetting(std::string_view name, const std::function<std::string()>& createValue);
    /// Restores the signing key after it was lost with damaged data, so that players stay signed in.
    void RestoreSigningKey() {
        EnsureSetting(signingKey, [this] { return signer.Key(); });
    }
    /// Returns the URL of the service without a trailing slash. `protocol` is "http" or "ws"; a public service gets
    /// "https" or "wss".
    std::string ServiceUrl(std::string_view protocol) const;
    /// Takes `bytes` from the client address's daily storage quota. Returns false if too little of the quota is left.
    bool TakeStorageQuota(std::string_view clientAddress, Int bytes, bool isSave = false);
    void AddToOutbox(json::object line) { mails.push_back(std::move(line)); }
    /// Sends the queued notifications and mails after a commit. DropNotifications removes them after a rollback.
    void SendNotifications();
    void DropNotifications();

    Settings settings;
    Database data;
    RuleHistory ruleHistory{data};
    Signer signer;
    Int clockOffset = 0;
    Int downTime = 0;    ///< seconds in which the service was not running; pauses of up to an hour do not count
    std::string address; ///< host and port at which clients reach the service
    std::vector<Notification> notifications;
    std::vector<json::object> mails; ///< lines for the outbox, such as mails and push notifications
    struct WrongGuesses {
        int wrong = 0; ///< wrong guesses in a row
        Int lastTime = 0;
        std::map<std::string, int> wrongByAddress;
    };
    std::map<Id, WrongGuesses> passwordGuesses; ///< wrong password guesses; key: account
    /// Device and start time of the latest session, by player.
    std::map<Id, std::pair<std::string, Int>> lastSessionStarts;
    /// The times at which mails for forgotten passwords were sent, by account. They limit the number of such mails. The
    /// key 0 stands for all new accounts together.
    std::map<Id, std::vector<Int>> passwordMails;
    /// Sends a notification to those of its recipients who are connected. Empty if the service has no chat.
    std::function<void(const Notification&)> deliverNotification;
    std::size_t connectedPlayers = 0;
    std::set<Id> piecesInUse; ///< ids of pieces that belong to blobs which are still being written
    /// The id of the unused piece that WipeFreePiece has handled last. The highest possible number if no piece is left.
    Id lastWipedPiece = 0;
    /// Makes WipeFreePiece clear all unused pieces again. Set when an account is deleted, since its pieces contain
    /// personal data.
    bool restartsWiping = false;
    DailyQuotas unverifiedMails, storageQuotas;
};

/// Default limits for data from players: the length of a text in bytes, and the number of entries in a list.
constexpr std::size_t maxText = 16 << 10, maxList = 1000;
constexpr std::size_t maxPushText = 500;     ///< maximum bytes of the title or the text of a push notification
constexpr Int maxNumber = 1'000'000'000'000; ///< limit for numbers from clients, so that sums do not overflow

/// A request. The caller's ids are 0 if the action does not require them.
struct Call {
    ServiceContext& context;
    const json::object& body;
    Caller caller;
    Id app = 0;
    std::string_view clientAddress; ///< empty if it is unknown

    Database& Data() const { return context.data; }
    Int Now() const { return context.Now(); }
    /// These functions return a member of the request's JSON; empty, 0 or false if it is missing or has another type.
    std::string Text(std::string_view name, std::size_t limit = maxText) const;
    Int Number(std::string_view name) const;
    /// Returns the number, clamped to the range from 0 to `max`.
    Int Amount(std::string_view name, Int max) const { return std::clamp(Number(name), Int(0), max); }
    bool Flag(std::string_view name) const;
    std::vector<Id> Numbers(std::string_view name) const;
    const json::object& Object(std::string_view name) const;
};

/// Serialises an answer. Replaces invalid UTF-8, for which clients would reject the whole text.
std::string ToJson(const json::value& value);
/// Parses JSON from a player. Returns null if it is malformed, or if parsing it would take too much time or memory.
json::value ParseUntrustedJson(std::string_view text, json::storage_ptr memory = {});
/// Parses JSON that the service has stored. If it is damaged, throws DamagedData. The database is then repaired before
/// the next request.
json::value ParseStoredJson(Database& data, std::string_view text);
/// Returns a text member, cut to at most `limit` bytes without splitting a character; empty if it is missing.
std::string TextOf(const json::object& object, std::string_view name, std::size_t limit = std::string::npos);
Int NumberOf(const json::object& object, std::string_view name);
/// Reads a number that a player sent, clamped to the range from -maxNumber to maxNumber.
Int ClampedNumberOf(const json::object& sent, std::string_view name);
/// Reads a delay in seconds, clamped to the range from 0 to 30 days.
Int DelayOf(const json::object& object, std::string_view name);
bool FlagOf(const json::object& object, std::string_view name);

enum class Needs { NoSignIn, Account, Player };

/// The result of changing the stored data for a request: an id, such as that of a new match, or the reason why the
/// request is refused.
using ChangeResult = std::expected<Id, Refusal>;
using Answer = std::expected<json::object, Refusal>;

/// Describes how the service handles one type of request. It runs `change`, which is empty for requests that only read
/// data, and then builds the answer from the stored state. For a repeated request, it only builds the answer again.
struct Action {
    Needs needs = Needs::Player;
    std::function<ChangeResult(const Call&)> change;
    std::function<Answer(const Call&, Id changedId)> answer;
    /// Whether a repeated request runs `change` again. Set, for example, for actions that sign in, because they must
    /// check the caller each time.
    bool runsOnRetry = false;
};

/// All actions. A key such as "Social/Match/PassTurn" is built from the path and the action names of a URL.
using Actions = std::map<std::string, Action, std::less<>>;

inline Answer EmptyAnswer(const Call&, Id) { return json::object(); }
inline std::unexpected<Refusal> Refuse(Refusal reason) { return std::unexpected(reason); }

} // namespace backend

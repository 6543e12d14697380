#pragma once

#include "backend/Programme.h"
#include "backend/Secrets.h"
#include "protocol/Refusal.h"

#include <boost/json.hpp>

#include <expected>
#include <functional>

namespace backend {

namespace json = boost::json;

using game::Refusal;

struct Settings {
    std::filesystem::path folder;  ///< where the service keeps its data
    std::string publicName;        ///< host at which players elsewhere reach it, encrypted; empty: only this machine
    std::filesystem::path content; ///< what it publishes; empty for nothing
    json::object discovery;        ///< what it tells whoever asks how the game is set
    json::object promoCodes;       ///< code to the lines of its reward
    json::object community;        ///< rules and rewards of leagues, events and teams; what is missing is switched off
    std::filesystem::path levels;  ///< boards for whoever asks, by difficulty
    json::object rewarded;         ///< partners' offers and how they are paid out; empty: there are none
    std::string signingSalt;       ///< shared with the game; empty: signatures of requests are not looked at
    std::string helpSalt;          ///< shared with the game, which takes rewards of a team only with its signature
    bool isThereOnDemand = false;  ///< runs while somebody plays: the time between belongs to the players
    std::filesystem::path outbox;  ///< mails and push notices, a line each; empty: they are dropped
    bool isTrial = false;          ///< tests may turn the clock, make actions fail and sign in as "test:NAME"
    Id tokenLife = 30 * 24 * 60 * 60;
};

struct Caller {
    Id account = 0, player = 0;
};

/// What strangers keep here does not fill the disk: for each home it grows by so much a day.
constexpr Id newBytesFromHome = 1 << 30;

/// What strangers could use up is shared out by the day, so that nobody takes it from others: each home has its own.
class DailyShares {
public:
    /// Whether that home has so much left; then it is gone.
    bool Take(std::string_view home, Id amount, Id most);

private:
    Id today = 0;
    std::map<std::string, Id> taken;
};

/// News for players who are connected.
struct Notice {
    Id to = 0;
    json::object message;
    std::string leaves; ///< the room that the player has to leave
    bool ends = false;  ///< the player's session has ended, and with it his connections
};

/// What all actions work on.
struct World {
    static constexpr std::string_view signingKey = "signing key";

    explicit World(Settings settings);

    /// The game's time, which a trial may set apart from that of the device.
    Id Now() const { return DeviceNow() + clockOffset; }
    static Id DeviceNow();
    /// The device's, but it stands still while nobody is answered: who did not hear an answer asks again only then.
    Id AnsweringTime() const { return DeviceNow() - timeAway; }
    /// From now on every device's clock goes on from here, so that tests mean the same on every day.
    static void SetTestDate(Id now);
    /// The owner's files may say something else by now.
    void FollowFiles() { programme.Follow(settings, data, Now()); }
    std::string SettingOnce(std::string_view name, const std::function<std::string()>& make);
    /// In data from which it was lost: players stay signed in with what it has signed.
    void KeepKey() {
        SettingOnce(signingKey, [this] { return signer.Key(); });
    }
    /// Where clients reach it by "http" or "ws", without a slash at the end.
    std::string UrlBy(std::string_view protocol) const;
    /// Whether somebody there may keep so much more here today, so that nobody fills the disk. Where saves have used it
    /// up, turns still get through: without them matches are lost by the clock.
    bool MayKeep(std::string_view home, Id bytes, bool isSave = false);
    void SendMail(json::object line) { mails.push_back(std::move(line)); }
    /// Sends out what was to be told, once the change that it tells of is safe; or forgets it with the change.
    void SendNews();
    void ForgetNews();

    Settings settings;
    Database data;
    Programme programme{data};
    Signer signer;
    Id clockOffset = 0;
    Id timeAway = 0;     ///< of all breaks of more than an hour, in seconds
    std::string address; ///< host and port at which clients reach the service
    std::vector<Notice> notices;
    std::vector<json::object> mails;
    struct Guesses {
        int wrong = 0; ///< in a row
        Id last = 0;
        std::map<std::string, int> wrongAtHome;
    };
    std::map<Id, Guesses> passwordGuesses;               ///< by account
    std::map<Id, std::pair<std::string, Id>> lastStarts; ///< the device and when it began, by player
    std::map<Id, std::vector<Id>> passwordMails;         ///< their moments, by account; 0: all to newcomers
    std::function<void(const Notice&)> deliver;          ///< empty while there is no chat
    std::size_t playersThere = 0;                        ///< who are connected
    std::set<Id> piecesInUse;                            ///< of saves that are being written
    Id lastEmptied = 0; ///< of the pieces that no save has any more: somebody who has gone for good may have had them
    bool emptiesAgain = false; ///< from the first one, once it is through: somebody has gone meanwhile
    DailyShares mailsToStrangers, newBytes;
};

/// What a player sends is kept, added up and told to others. So nothing of it is larger than this, unless whoever reads
/// it says so: no sum of thousands of such numbers overflows, and nobody's answer grows out of bounds.
constexpr std::size_t longestText = 16 << 10, longestList = 1000, longestBoard = 256 << 10;
constexpr std::size_t longestNotice = 500; ///< on somebody's phone
constexpr Id largestNumber = 1'000'000'000'000;

/// One request, whose caller is known.
struct Call {
    World& world;
    const json::object& body;
    Caller caller;
    Id app = 0;
    std::string_view home; ///< from where it comes; empty: the web server does not tell

    Database& Data() const { return world.data; }
    Id Now() const { return world.Now(); }
    /// Empty, 0 and false when the member is missing or of another kind.
    std::string Text(std::string_view name, std::size_t limit = longestText) const;
    Id Number(std::string_view name) const;
    /// From 0 to the most that makes sense there.
    Id Amount(std::string_view name, Id most) const { return std::clamp(Number(name), Id(0), most); }
    bool Flag(std::string_view name) const;
    std::vector<Id> Numbers(std::string_view name) const;
    const json::object& Object(std::string_view name) const;
};

/// For clients. A wrong byte in one name would make all of it unreadable to them: there stands a mark in its place.
std::string ToJson(const json::value& value);
/// Of what a player has sent; null where it is broken, or made to take long.
json::value ParseSent(std::string_view text, json::storage_ptr memory = {});
/// Reads what the service has kept itself. Where that is damaged, it is mended before the next request.
json::value ParseKept(Database& data, std::string_view text);
/// Of a longer text the first letters, in at most that many bytes.
std::string TextOf(const json::object& object, std::string_view name, std::size_t limit = std::string::npos);
Id NumberOf(const json::object& object, std::string_view name);
/// Of what a player has sent.
Id SentNumber(const json::object& sent, std::string_view name);
/// In seconds, from 0 to 30 days, whatever was sent.
Id DelayOf(const json::object& object, std::string_view name);
bool FlagOf(const json::object& object, std::string_view name);

enum class Needs { Nobody, Account, Player };

/// The id of what an action has made or changed, for its answer.
using Made = std::expected<Id, Refusal>;
using Answer = std::expected<json::object, Refusal>;

/// An action changes something, then answers from what is there. When a request arrives again, only the answer is
/// made again.
struct Action {
    Needs needs = Needs::Player;
    std::function<Made(const Call&)> change;
    std::function<Answer(const Call&, Id made)> answer;
    /// Whoever repeats it must prove himself again.
    bool isAlwaysDone = false;
};

/// By path, action and, where there is one, the second action: "Social/Match/PassTurn".
using Actions = std::map<std::string, Action, std::less<>>;

void AddAccountActions(Actions& actions);
void AddStorageActions(Actions& actions);
void AddProfileActions(Actions& actions);
void AddSocialNetworkActions(Actions& actions);
void AddSmallActions(Actions& actions);
void AddLevelActions(Actions& actions);
void AddRewardedActions(Actions& actions);

inline Answer Fine(const Call&, Id) { return json::object(); }
inline std::unexpected<Refusal> Refuse(Refusal reason) { return std::unexpected(reason); }

} // namespace backend

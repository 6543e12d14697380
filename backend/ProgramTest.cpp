// Tests the service's executable from the command line.
#include "backend/ServiceClient.h"
#include "backend/ServiceHost.h"
#include "platform/core/TestFolders.h"

#include <sys/resource.h>

namespace backend {

TEST(ProgramTest, ServesThousandsFromOneFolderThatOnlyItsOwnerReads) {
    std::string folder = (std::filesystem::temp_directory_path() / "program-XXXXXX").string();
    ASSERT_TRUE(mkdtemp(folder.data()));
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "quibblets-service";
    const std::string start = fmt::format("exec '{}' --data '{}/data'", program.string(), folder);
    const auto openPipe = [](const std::string& command) {
        return std::unique_ptr<FILE, int (*)(FILE*)>(popen(command.c_str(), "r"), &pclose);
    };
    char address[64] = "", printedAddress[64] = "";
    pid_t service = 0;
    auto output = openPipe("umask 022; ulimit -Sn 256; echo $$; " + start);
    ASSERT_EQ(fscanf(output.get(), "%d %63s", &service, address), 2);

    EXPECT_NO_THROW(ServiceClient(address).SignIn());
    rlimit files{};
    prlimit(service, RLIMIT_NOFILE, nullptr, &files);
    EXPECT_EQ(files.rlim_cur, files.rlim_max) << "each player needs two file descriptors";
    for (const auto& entry : std::filesystem::directory_iterator(folder + "/data"))
        EXPECT_EQ(entry.status().permissions() & std::filesystem::perms(077), std::filesystem::perms::none) << entry;
    EXPECT_EQ(fscanf(openPipe(start + " --background").get(), "%63s", printedAddress), 1);
    EXPECT_STREQ(printedAddress, address) << "a second start returns the running service";

    kill(service, SIGTERM);
    output.reset(); // waits until the process has ended
    std::ofstream(folder + "/codes") << R"({"HELLO": "e_resource_coin,5"})";
    std::ofstream(folder + "/secrets") << R"({"DozoZaduSessionId": "mine", "XCodeBuildVersion": "for gifts"})";
    std::ofstream(folder + "/discovery") << R"({"isFromFile": true})";
    output = openPipe("echo $$; " + start +
                      fmt::format(" --public play.example.org --codes {0}/codes --secrets {0}/secrets --discovery "
                                  "{0}/discovery --rewarded '{1}/rewarded.json' --community '{1}/community' "
                                  "--content '{2}' --levels '{2}/LevelService'",
                                  folder, (platform::SourceFolder() / "data").string(),
                                  (program.parent_path() / "content").string()));
    ASSERT_EQ(fscanf(output.get(), "%d %63s", &service, printedAddress), 2);
    EXPECT_STREQ(printedAddress, address) << "a restarted service keeps its address";
    ServiceClient anna(printedAddress);
    anna.SignIn();
    EXPECT_TRUE(FlagOf(anna.Ask("PromoCodes/PromoCode", {{"PromoCode", "HELLO"}}), "Successful"));
    for (const char* action : {"Social/Init", "Rewarded/Init"})
        EXPECT_FALSE(FlagOf(anna.Ask(action), "Successful")) << "requests without a valid signature are rejected";
    EXPECT_TRUE(FlagOf(anna.Ask("LevelCreate/LevelCreator/CreateLevel", {{"Difficulty", "Easy"}}), "Successful"));
    const json::value discovery = json::parse(anna.Send("GET", "/Discover").body);
    EXPECT_EQ(discovery.at("isFromFile"), true);
    EXPECT_EQ(discovery.at("appDetails").at("appConfiguration").at("cdnUrl"), "play.example.org")
        << "the address of the content";
    ServiceClient boris(printedAddress);
    boris.SignIn();
    for (ServiceClient* player : {&anna, &boris}) player->salt = "mine";
    EXPECT_TRUE(FlagOf(anna.Ask("Rewarded/Init"), "Successful"));
    const json::value team =
        anna.Ask("Social/Team/Create", {{"TeamName", "Wordsmiths"}, {"Emblem", "Emblem_01"}}).at("NewTeam");
    boris.Ask("Social/Team/Join", {{"TeamId", team.at("TeamId")}});
    const std::string request(anna.Ask("Social/Team/CreateRequest", {{"RequestType", "CoinRequest"}})
                                  .at("NewRequest")
                                  .at("UniqueId")
                                  .as_string());
    const json::object helped = boris.Ask("Social/Team/ClickRequest", {{"RequestId", request}});
    EXPECT_EQ(TextOf(helped, "Signature"),
              Md5(fmt::format("{}-for gifts-{}-{}-{}", TextOf(helped, "ClickPayload"), request, anna.id, boris.id)))
        << "the signature must match the one that the game computes";

    kill(service, SIGTERM);
    output.reset();
    ServiceHost other;
    other.Stop();
    other.Start(static_cast<unsigned short>(std::atoi(std::strchr(address, ':') + 1)));
    output = openPipe("echo $$; " + start);
    EXPECT_EQ(fscanf(output.get(), "%d %63s", &service, printedAddress), 2)
        << "if its port is taken, the service uses another one";

    kill(service, SIGTERM);
    output.reset();
    std::filesystem::remove_all(folder);
}

} // namespace backend

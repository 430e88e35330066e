/*
 * Checks what the game sends to its server and what it makes of the replies. The peer is either a
 * function within the process, a Python tool run as a child, or a bare socket that never answers.
 * The Server fixture begins with the function, which records every request and returns the current
 * answer. The address comes from a game file, so name() has to run before the launch; playOnline()
 * then switches to real connections and runs frames until a goal is met.
 */
#include "core/shop/shop.h"
#include "engine/device/http.h"
#include "engine/device/services.h"
#include "engine/test/play_script.h"
#include "framework/shell_fixture.h"
#include "services/server/login_reply.h"
#include "services/server/sdk_manager.h"
#include "support/scratch_disk.h"
#include <arpa/inet.h>
#include <csignal>
#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;
using testing::StartsWith;

namespace {
struct Server : ShellTest {
    Server() {
        // The answer is read anew for each request, so a test may change it at any time before the
        // request it is meant for.
        http().server = [this](const HttpRequest& request) {
            requests.push_back(request);
            return answer;
        };
    }
    void name(const std::string& address = "https://maker.example") {
        game.addFile("_Services/Server.xml", R"(<MovraGameSDKManager AppId="app" serverAddress=")" + address + "\"/>");
    }
    // Dropping the function is what lets requests reach the network. Each check of the goal first
    // sleeps 5 ms, which gives the other side real time to reply between frames.
    void playOnline(const std::function<bool()>& goal) {
        http().server = nullptr;
        http().online = true;
        game.launch();
        ASSERT_TRUE(game.playUntil([&] { return usleep(5000), goal(); }, 60)) << log.text;
    }

    std::vector<HttpRequest> requests;
    HttpResponse answer{HttpResponse::Outcome::answered, 200, R"({"status":200,"data":{"token":"s3cret","userid":7}})"};
    logs::Capture log;
};

/// tools/maker_server.py, for as long as this lives.
class LocalServer {
public:
    // The shell prints its own process number and exec then keeps that number for Python, so the
    // first word read is the one to signal later. The next word is the address the tool prints,
    // needed because port 0 lets the system choose a free port. The arguments are pasted in
    // unquoted, so one string can carry a file name and further options.
    explicit LocalServer(const std::string& arguments) {
        std::string tool = programFolder() + "/../tools/maker_server.py";
        output = popen(("echo $$; exec python3 '" + tool + "' --port 0 " + arguments + " 2>/dev/null").c_str(), "r");
        char line[100] = "";
        EXPECT_EQ(std::fscanf(output, "%d %99s", &process, line), 2);
        address = line;
    }
    // The signal goes first because pclose waits for the process to end. If no number was read,
    // process is still 0, and kill with 0 would signal the whole process group, the tests
    // included.
    ~LocalServer() {
        if (process > 0) kill(process, SIGTERM);
        pclose(output);
    }
    std::string address;

private:
    FILE* output;
    int process = 0;
};
}

// Without name() no address is set. Errors are compared with the count from before the launch,
// since the counter is not reset for each test.
TEST_F(Server, AsShippedNothingIsSentOrComplainedAbout) {
    size_t errors = logs::count(logs::Level::error);
    game.launch();
    Shop::revenueAc(1);
    world().appQuit();
    EXPECT_TRUE(requests.empty());
    EXPECT_EQ(logs::count(logs::Level::error), errors);
}

TEST_F(Server, LogsInAndReportsTimeAndRevenue) {
    name();
    game.launch();
    ASSERT_EQ(requests.size(), 1u);
    EXPECT_EQ(requests[0].url, "https://maker.example/api/v1.index/token");
    // Bodies are compared as text, so the order of the keys counts as well.
    EXPECT_EQ(requests[0].body, R"({"uid":"local-device","country_code":"US","platform":"ios","ua":"null",)"
                                R"("app_version":"1.0.0","os_version":"10","sdk_version":"1.0.2"})");
    EXPECT_THAT(requests[0].headers, ElementsAre(Pair("Content-Type", "application/json"),
                                                 Pair("X-MOVRA-APP-ID", "app"), Pair("X-MOVRA-VERSION", "1.0.0")));
    Shop::revenueAc(0.0123);
    EXPECT_EQ(requests.back().body, R"({"uid":"local-device","amount":"0.0123","currency":"USD"})");
    EXPECT_THAT(requests.back().headers.back(), Pair("X-MOVRA-TOKEN", "s3cret"));
    // Tiny amounts are written with an exponent, in the form .NET uses, and sent as a string.
    MovraGameSDKManager::Instance->MovraBIEventAds(0.00005);
    EXPECT_THAT(requests.back().body, HasSubstr(R"("ecpm":"5E-05")"));

    // Each pause reports the time since play began or resumed. The hour passes while paused and is
    // not counted, so the last length is 90. Login, revenue, ad and two pauses make the five
    // requests.
    ASSERT_EQ(playScript(game, "pause \n clock +1h \n resume \n clock +90s \n pause"), "");
    world().appQuit();
    EXPECT_EQ(requests.size(), 5u) << "a quit in a pause reports nothing more";
    EXPECT_EQ(requests.back().body, R"({"uid":"local-device","length":"90"})");
    EXPECT_FALSE(log.has("s3cret"));
}

TEST_F(Server, SendsOnlyAfterTheTermsAndWhileUsageDataIsShared) {
    name();
    world().openScene("_Scene/Init");
    // Usage sharing is switched off before the terms are accepted, so the empty list covers both
    // the wait for consent and the time after it without sharing.
    ASSERT_EQ(playScript(
                  game, "wait 5 \n set EnableInfoDataSup false \n tap AgeAcceptToggles[0] \n tap AgeAcceptToggles[1] \n"
                        "tap AcceptBtn_Enable \n tap RefuseBtn \n wait 5"),
              "");
    EXPECT_TRUE(requests.empty());
    // Turning sharing on is enough for the login to follow within three frames, with no new
    // launch. Turned off again, it holds back the revenue and the quit report, and the count stays
    // at one.
    GameData::EnableInfoDataSup = true;
    game.frames(3);
    EXPECT_TRUE(*MovraGameSDKManager::IsLogin);
    GameData::EnableInfoDataSup = false;
    Shop::revenueAc(1);
    world().appQuit();
    EXPECT_EQ(requests.size(), 1u);
}

TEST_F(Server, ARefusalIsLoggedAndNothingFollows) {
    name();
    // Once decoded, the message holds a line break and an escape character. Each is logged as one
    // space, hence the two spaces after "no", so a reply can neither start a log line nor control
    // a terminal.
    answer.body = R"({"status":401,"message":"no\n\u001b[2Jway"})";
    game.launch();
    EXPECT_TRUE(log.has("error = [code=401,msg=no  [2Jway]")) << log.text;
    Shop::revenueAc(1);
    world().appQuit();
    EXPECT_EQ(requests.size(), 1u);
}

TEST(LoginReplies, OnlyAWholeOneWithAPlainTokenLogsIn) {
    auto with = [](const std::string& data) { return R"({"status":200,"data":{)" + data + "}}"; };
    // This number is above 2 to the power of 53, where a double would round it, so the digits must
    // be kept as text.
    EXPECT_EQ(LoginReply::read(with(R"("token":"t","userid":12345678901234567)")).userId, "12345678901234567");
    EXPECT_EQ(LoginReply::read(with(R"("token":"t","userid":"u")")).userId, "u");
    // Most of these lack a part or have one of the wrong type. The token with a line break would
    // start a header of its own when sent back, and the last two are well formed but too long.
    for (const std::string& text : std::vector<std::string>{
             "", "[200]", "<html>", R"({"status":"200"})", R"({"status":200})", with(R"("token":"t")"),
             with(R"("token":5,"userid":1)"), with(R"("token":"a\r\nEvil: 1","userid":1)"),
             with(R"("userid":1,"token":")" + std::string(3000, 'a') + '"'),
             with(R"("token":"t","userid":1)") + std::string(70000, ' ')})
        EXPECT_EQ(LoginReply::read(text).status, LoginReply::unreadable) << text.substr(0, 60);
    // A long message is cut to 120 characters.
    EXPECT_EQ(LoginReply::read(R"({"status":500,"message":")" + std::string(900, 'x') + "\"}").message.size(), 120u);
}

TEST_F(Server, UnsafeRequestsNeverLeave) {
    std::vector<std::string> errors;
    auto send = [&](HttpRequest request) {
        http().send(request, &listener, [&](const HttpResponse& response) { errors.push_back(response.error); });
    };
    // A line break in a header value stops the request before the server function sees it, but the
    // callback still gets an error, the first of the four awaited below.
    send({.url = "https://maker.example", .headers = {{"Token", "a\r\nEvil: 1"}}});
    EXPECT_TRUE(requests.empty());
    http().server = nullptr;
    http().online = true;
    // The first host is not this machine. The others only look local: one has the loopback address
    // as the user name before the @, the other as the start of a longer host name.
    for (auto url : {"http://192.0.2.1/", "http://127.0.0.1@192.0.2.1/", "http://127.0.0.1.maker.example/"})
        send({.url = url});
    ASSERT_TRUE(game.playUntil([&] { return usleep(5000), errors.size() == 4; }, 60));
    EXPECT_EQ(std::ranges::count(errors, "only HTTPS may leave this machine"), 3);
}

TEST_F(Server, TheLocalOneGetsAllFourReportsTheLastOnTheWayOut) {
    ScratchDisk disk;
    // Declared after the disk, so the tool is stopped before the folder it writes to goes away.
    LocalServer server(disk / "requests");
    name(server.address);
    playOnline([] { return *MovraGameSDKManager::IsLogin; });
    Shop::revenueAc(4.99);
    MovraGameSDKManager::Instance->MovraBIEventAds(0.5);
    // The words searched for have a space after the colon, unlike the bodies the game sends,
    // because they match the tool's own record of a request.
    auto arrives = [&](const std::string& words) {
        return game.playUntil([&] { return usleep(5000), disk.read("requests").find(words) != std::string::npos; }, 60);
    };
    EXPECT_TRUE(arrives(R"("amount": "4.99")") && arrives(R"("ecpm": "0.5")"));
    // The quit report is only started here; finish() has to see it out, as no more frames would be
    // certain in a real exit.
    world().appQuit();
    http().finish();
    EXPECT_TRUE(arrives("online") && arrives("length"));

    int status = 0;
    // The tool checks the token too: a wrong one gets 401. The status stays 0 until the callback
    // has run.
    http().send({server.address + "/api/v1.index/online",
                 "POST",
                 {{"X-MOVRA-APP-ID", "app"}, {"X-MOVRA-TOKEN", "guess"}},
                 R"({"uid":"local-device","length":"1"})"},
                &listener, [&](const HttpResponse& response) { status = response.status; });
    game.playUntil([&] { return usleep(5000), status != 0; }, 60);
    EXPECT_EQ(status, 401);
}

TEST_F(Server, HttpsLogsInWhereTheCertificateIsTrustedAndNowhereElse) {
    ScratchDisk disk;
    std::string pem = disk / "pem";
    ASSERT_EQ(
        std::system(("openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:prime256v1 -nodes -subj /CN=127.0.0.1 "
                     "-addext subjectAltName=IP:127.0.0.1 -keyout - >" +
                     pem + " 2>/dev/null")
                        .c_str()),
        0);
    LocalServer server(disk / "requests --certificate " + pem);
    name(server.address);
    playOnline([this] { return log.has("login failed"); });
    EXPECT_TRUE(log.has("[code=1002,msg=SSL peer certificate")) << log.text;
    EXPECT_EQ(disk.read("requests"), "");

    http().certificates = pem;
    // The same server under another name must still fail, although its certificate is now trusted.
    // A failure begins with a bracket, so it cannot pass for the "1" of a login.
    const std::string otherName = replaceText(server.address, "127.0.0.1", "localhost");
    for (auto& [address, expected] : {std::pair(otherName, "[code=1002"), std::pair(server.address, "1")}) {
        MovraGame client;
        std::string result;
        client.initSDK(&listener, address, "app");
        client.isInit = true;
        client.login([&](bool, const std::string& told) { result = told; });
        ASSERT_TRUE(game.playUntil([&] { return usleep(5000), !result.empty(); }, 60));
        EXPECT_THAT(result, StartsWith(expected)) << address;
    }
}

TEST_F(Server, ASilentOneHoldsNeitherAFrameNorTheEnd) {
    // The socket listens but never accepts. The system still completes the connection, so the
    // request waits for a reply that does not come.
    int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), size), 0);
    listen(silent, 1);
    // Binding to port 0 let the system pick one, and only this call tells which.
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);
    name("http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)));
    playOnline([] { return *MovraGameSDKManager::IsReady; });
    EXPECT_FALSE(log.has("login failed")) << "the frames have run while the request waited";

    auto began = std::chrono::steady_clock::now();
    // The request is still open here, so finish() has to give up on it before the request's own
    // limit.
    http().finish();
    EXPECT_LT(std::chrono::steady_clock::now() - began, std::chrono::seconds(6)) << "its own limit is ten";
    close(silent);
}

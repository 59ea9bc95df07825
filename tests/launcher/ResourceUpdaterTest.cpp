/*
 * Runs the launcher's updater as a whole: a test writes the application's own content and a server
 * folder, starts a Client against a local HTTP server, then compares the reported states, the
 * check results and the content that can be read. Downloads gather under tmp in the persistent
 * data folder and count once an update completes, so a refused or broken update must leave the old
 * version readable. A new Client on the same folders stands for the next start of the application.
 * The `lie` hook can replace the server's answer: an empty string lets the normal one through. A
 * stepped clock, a small mounted disk and a file size limit bring about pauses and full disks.
 */
#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <regex>

#include "engine/lua/LuaState.h"
#include "launcher/files/FilePathUtil.h"
#include "launcher/files/ResourceUtil.h"
#include "launcher/update/ResourceUpdaterHelper.h"
#include "tests/launcher/UpdateFixture.h"
#include "tests/support/ZipText.h"

namespace {

using testing::ElementsAre;
using VTPackSystem::VersionCheckResult;

using ResourceUpdaterTest = UpdateFixture;

// The bundle same.ab is equal in v1 and v2, so the server must not be asked for it. The second
// check proves that the installed time stamp is now the one compared, not that of the application.
TEST_F(ResourceUpdaterTest, InstallsWhatHasChanged) {
  Ship("v1", "100");
  Serve("v2", "200");
  Client client(server_.Url(""));
  ExpectVersion("v1");
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  EXPECT_THAT(client.states,
              ElementsAre(launcher::UpdateState::CheckFileSum, launcher::UpdateState::Completed));
  ExpectVersion("v2");
  EXPECT_FALSE(WasAsked("/android/ui/same.ab"));
  EXPECT_EQ(client.Check(), VersionCheckResult::IsLatestVersion);

  // Nothing is left of the update itself.
  FilePathUtil::Texts names;
  // Looks at the top level alone, which is enough to show that the tmp folder has gone.
  for (const auto& entry : std::filesystem::directory_iterator(folders_.persistentData))
    names.push_back(entry.path().filename());
  EXPECT_THAT(names, testing::UnorderedElementsAre("android", "assets.zip.md5", "filelist.txt", "shipped.md5",
                                                   "version.xml"));
}

// The server's time stamp 100 is older than the application's 200. StartUpdate therefore has
// nothing to do, both before a check and after one, and reports Completed without a frame in
// between.
TEST_F(ResourceUpdaterTest, FetchesOnlyWhatACheckHasFound) {
  Ship("v2", "200");
  Serve("v1", "100");
  Client client(server_.Url(""));
  client.Updater().StartUpdate();
  EXPECT_EQ(client.Check(), VersionCheckResult::IsLatestVersion);
  client.Updater().StartUpdate();
  EXPECT_THAT(client.states, ElementsAre(launcher::UpdateState::Completed, launcher::UpdateState::Completed));
  EXPECT_TRUE(std::filesystem::is_empty(folders_.persistentData));
}

TEST_F(ResourceUpdaterTest, AnUpdateStartedDuringACheckAwaitsItsResult) {
  Ship("v1", "100");
  Serve("v2", "200");
  Client client(server_.Url(""));
  client.Updater().StartCheckBuildVersion({});
  // No frame runs between the two calls, so the check can't have delivered its result yet. The
  // update has to wait for it instead of taking the missing result for "nothing to do".
  client.Updater().StartUpdate();
  while (client.states.empty() || client.states.back() == launcher::UpdateState::CheckFileSum) client.Frame();
  EXPECT_EQ(client.states.back(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
}

// Nothing is served, so the version file can't be fetched. StartUpdate must then report the
// failure by itself: no frame follows it here, and an update that waited would leave the list of
// states empty.
TEST_F(ResourceUpdaterTest, AnUpdateAfterAFailedCheckFails) {
  Ship("v1", "100");
  Client client(server_.Url(""));
  EXPECT_EQ(client.Check(), VersionCheckResult::RemoteVersionFileNotAvailable);
  client.Updater().StartUpdate();
  EXPECT_THAT(client.states, ElementsAre(launcher::UpdateState::CheckVersionFailed));
}

TEST_F(ResourceUpdaterTest, EveryCheckIsAnsweredOnce) {
  Ship("v1", "100");
  Serve("v2", "200");
  Client client(server_.Url(""));
  std::string heard;
  const auto ask = [&](const char* name) {
    // Takes `name` by value because the callback runs in a later frame, when `ask` has long
    // returned; `heard` outlives it.
    client.Updater().StartCheckBuildVersion([&heard, name](VersionCheckResult result, int64_t) {
      heard += std::string(name) + (result == VersionCheckResult::HasNewPatch ? ":patch " : ":latest ");
    });
  };
  ask("earlier");
  client.Frame();
  // The second question comes one frame after the first, while that check is still under way. The
  // loop below ends at the first answer, so both callbacks must be called in the same frame, in
  // the order of asking.
  ask("later");
  while (heard.empty()) client.Frame();
  EXPECT_EQ(heard, "earlier:patch later:patch ");

  client.Updater().StartUpdate();
  heard.clear();
  // Asked while the update runs. The answer must wait for the end of the update, or it would still
  // say "patch"; that is why the state is expected to be Completed by the time the answer is
  // heard.
  ask("during");
  while (heard.empty()) client.Frame();
  EXPECT_EQ(client.states.back(), launcher::UpdateState::Completed);
  EXPECT_EQ(heard, "during:latest ");
}

// The first callback starts a new check while the results are still being handed out. If that
// reset the stored size or changed the list of callbacks in use, the second callback would get a
// wrong size or no call.
TEST_F(ResourceUpdaterTest, ACallbackThatStartsTheNextCheckLeavesTheOthersTheirResult) {
  Ship("v1", "100");
  Serve("v2", "200");
  Client client(server_.Url(""));
  std::vector<int64_t> sizes;
  client.Updater().StartCheckBuildVersion([&](VersionCheckResult, int64_t size) {
    sizes.push_back(size);
    client.Updater().StartCheckBuildVersion({});
  });
  client.Updater().StartCheckBuildVersion([&](VersionCheckResult, int64_t size) { sizes.push_back(size); });
  while (sizes.size() < 2) client.Frame();
  EXPECT_GT(sizes[0], 0);
  EXPECT_EQ(sizes[1], sizes[0]);
}

TEST_F(ResourceUpdaterTest, StartsAgainWithWhatWasInstalled) {
  Ship("v1", "100");
  Serve("v2", "200");
  // The temporary Client is gone at the end of this statement, so the next one starts from what
  // lies on disk and not from anything in memory.
  Client(server_.Url("")).Update();
  {
    Client next(server_.Url(""));
    ExpectVersion("v2");
    EXPECT_EQ(next.Check(), VersionCheckResult::IsLatestVersion);
  }
  // A newer application drops it all.
  Ship("v3", "300");
  // Construction alone has to drop the downloads: the application's time stamp 300 is newer than
  // their 200. No check or update is started.
  Client(server_.Url(""));
  ExpectVersion("v3");
  EXPECT_TRUE(std::filesystem::is_empty(folders_.persistentData));
}

// A hotfix of the old application is newer than the new application. Files in which the hotfix equals the old
// application were never downloaded.
TEST_F(ResourceUpdaterTest, ANewApplicationDoesNotUseNewerDownloadsOfTheOldOne) {
  // Adds a bundle whose text is chosen apart from the version, so that the hotfix can agree with
  // one application in this file and differ from the other.
  const auto make = [](const char* version, const char* unfixed) {
    Files files = MakeVersion(version);
    files["android/ui/unfixed.ab"] = unfixed;
    return files;
  };
  Write(folders_.shippedAssets, make("v1", "v1"), {.TimeStamp = "100"});
  // In the hotfix unfixed.ab is "v1", as in the old application, so the download holds no copy of
  // it. Read together with the new application, whose file says "v2", it would give a mixture of
  // two versions.
  Write(folder_.path / "server", make("fixed", "v1"), {.TimeStamp = "300"});
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::Completed);

  // The time stamp 200 lies below the hotfix's 300, so time alone would favour the download. What
  // sets the new application apart is its main version 2.0.0.
  Write(folders_.shippedAssets, make("v2", "v2"), {.TimeStamp = "200", .MainVersion = "2.0.0"});
  asked_.clear();
  // Starts twice, because the first start may change what lies on disk and the second must come to
  // the same decision. The empty address keeps the server out of it.
  for (int start = 0; start < 2; ++start) {
    Client client("");
    EXPECT_EQ(client.Updater().localBuildVersion->versionInfo->MainVersion, "2.0.0");
    ExpectVersion("v2");
    EXPECT_EQ(Read("ui/unfixed.ab"), "v2");
  }
  // Updates use the files that were downloaded before.
  Write(folder_.path / "server", make("fixed", "v1"), {.TimeStamp = "300", .MainVersion = "2.0.0"});
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::Completed);
  // The record of requests was cleared before the new application started, so this shows that
  // fixed.ab came from the earlier download.
  EXPECT_FALSE(WasAsked("/android/new/fixed.ab"));
  Client next(server_.Url(""));
  EXPECT_EQ(next.Check(), VersionCheckResult::IsLatestVersion);
  ExpectVersion("fixed");
  // Now the server's "v1" differs from the application's "v2", so this file did have to be
  // fetched.
  EXPECT_EQ(Read("ui/unfixed.ab"), "v1");
}

// Calls the helper from Lua the way scripts do: the comparison finds the one file that the first
// list lacks, and its callback starts two checksum checks.
TEST_F(ResourceUpdaterTest, ScriptsCompareAndCheckFiles) {
  Ship("v1", "100");
  Client client(server_.Url(""));
  // Both checks run at once, and a bad file is thrown away.
  engine::WriteFile(folders_.persistentData / "tmp/new", "abc");
  engine::WriteFile(folders_.persistentData / "tmp/bad", "abc");
  engine::LuaState lua;
  // `abc` is the MD5 of the three bytes "abc" in both files. The file "new" matches it, while
  // "bad" is listed with the sum "0" and must fail. The notes begin with "1new": one file in the
  // patch, and its name.
  lua.DoString(R"(
    local function file(name, sum) return VTPackSystem.VersionFileInfo("", name, 3, sum) end
    local helper = VTPackSystem.ResourceUpdaterHelper
    local abc = "900150983cd24fb0d6963f7d28e17f72"
    notes, patch = "", {}
    helper.AnalyzeVersionFileList(patch, {file("same", "1")}, {file("same", "1"), file("new", abc)}, function()
      notes = notes .. #patch .. patch[1].name
      helper.CheckPatchFilesMD5(patch, function(good) notes = notes .. tostring(good) end)
      helper.CheckPatchFilesMD5({file("bad", "0")}, function(good) notes = notes .. tostring(good) end)
    end))",
               "=test");
  // Both possible endings have the same length, 13 characters, so waiting for the length works
  // whichever check ends first.
  const auto notes = [&] { return lua.DoString("return notes", "=test")[0].ToText(); };
  while (notes().size() < std::string_view("1newtruefalse").size()) client.Frame();
  EXPECT_THAT(notes(), testing::AnyOf("1newtruefalse", "1newfalsetrue"));
  // Set from C++ and read in Lua through index 0. The result 7 / 14 + extractProgress is 0.5 only
  // if extractProgress is still 0, so the one number covers three fields.
  VTPackSystem::ResourceUpdaterHelper::extractProc = 7;
  VTPackSystem::ResourceUpdaterHelper::updateZipFileLen = 14;
  const auto progress = lua.DoString(R"(
    local helper = VTPackSystem.ResourceUpdaterHelper
    return tonumber(helper.extractProc[0]) / tonumber(helper.updateZipFileLen) + helper.extractProgress[0])",
                                     "=test");
  EXPECT_EQ(progress[0].ToDouble(), 0.5);
}

// Publishes both sides anew for each row, since the outcome depends on the main version and the
// time stamp together.
TEST_F(ResourceUpdaterTest, ComparesVersions) {
  struct Case {
    const char *local, *localTime, *remote, *remoteTime;
    VersionCheckResult result;
  };
  // The major number is compared before the time: 2.0.0 is reported as outdated although its time
  // 99 is older than 100, whereas 1.5.0 with the same time counts as nothing new. Version "7" has
  // no further parts, so a newer time with the same "7" gives an error, but "8" is still seen as
  // another major version. An unreadable time or an empty version is an error too, not "latest".
  const Case cases[] = {
      {"1.4.0", "100", "1.4.0", "100", VersionCheckResult::IsLatestVersion},
      {"1.4.0", "100", "1.5.0", "99", VersionCheckResult::IsLatestVersion},
      {"1.4.0", "100", "2.0.0", "99", VersionCheckResult::MajorVersionOutdated},
      {"7", "100", "7", "200", VersionCheckResult::UnknownError},
      {"7", "100", "8", "200", VersionCheckResult::MajorVersionOutdated},
      {"1.4.0", "100", "1.4.0", "soon", VersionCheckResult::UnknownError},
      {"1.4.0", "100", "1.4.9", "200", VersionCheckResult::HasNewPatch},
      {"1.4.0", "100", "", "200", VersionCheckResult::UnknownError},
  };
  for (const Case& each : cases) {
    Write(folders_.shippedAssets, MakeVersion("v1"),
          {.TimeStamp = each.localTime, .MainVersion = each.local});
    Write(folder_.path / "server", MakeVersion("v2"),
          {.TimeStamp = each.remoteTime, .MainVersion = each.remote});
    Client client(server_.Url(""));
    EXPECT_EQ(client.Check(), each.result) << each.local << " " << each.remote;
  }
}

TEST_F(ResourceUpdaterTest, GoesOnWithPartsFromAnEarlierStart) {
  Ship("v1", "100");
  Serve("v2", "200");
  const std::string content(100'000, 'x');
  engine::WriteFile(folder_.path / "server/android/big.ab", content);
  // Publishes again because big.ab was added after Serve; without this, the lists would not name
  // it and the client would not ask for it.
  launcher::Publish(folder_.path / "server", {.TimeStamp = "200"});
  std::string range;
  // The first request has no Range header and gets 40,000 of the 100,000 promised bytes. The
  // request that follows must ask for the rest, from byte 40,000 on, and is then answered
  // normally.
  lie = [&](const std::string& path, const std::string& request) -> std::string {
    if (path != "/android/big.ab") return {};
    const size_t at = request.find("Range: ");
    if (at != request.npos) {
      // Cuts out the header line up to its carriage return, to compare the exact offset later.
      range = request.substr(at, request.find('\r', at) - at);
      return {};
    }
    // The connection breaks in the middle.
    return "HTTP/1.1 200 OK\r\nContent-Length: 100000\r\n\r\n" + content.substr(0, 40'000);
  };
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  EXPECT_EQ(range, "Range: bytes=40000-");
  EXPECT_EQ(Read("big.ab"), content);
}

// Breaks off two downloads at the same point, then publishes a version that changes one of them. A
// begun file may go on if its checksum in the new list is the same; the other must start from its
// first byte.
TEST_F(ResourceUpdaterTest, AHotfixContinuesBegunFilesThatItDoesNotChange) {
  Ship("v1", "100");
  const auto serve = [&](const char* version, const char* time, const std::string& changing) {
    Files files = MakeVersion(version);
    files["android/same.ab"] = std::string(100'000, 'x');
    // The difference is the last byte, after 100,000 equal ones. The part on disk is thus equal in
    // both versions, and nothing but the list can tell that the file has changed.
    files["android/changing.ab"] = std::string(100'000, 'y') + changing;
    Write(folder_.path / "server", files, {.TimeStamp = time});
  };
  std::atomic<bool> breaks = true;
  std::map<std::string, int> continued;
  // While `breaks` is set, a fresh request gets 40,000 bytes and a continued one gets 503. The
  // parts therefore stay at exactly 40,000 bytes, however often the client tries again, until it
  // is destroyed.
  lie = [&](const std::string& path, const std::string& request) -> std::string {
    if (path != "/android/same.ab" && path != "/android/changing.ab") return {};
    const bool continues = request.find("Range: bytes=40000-") != request.npos;
    if (breaks && continues) return HttpServer::Reply("503 Service Unavailable", "");
    if (breaks) {
      return "HTTP/1.1 200 OK\r\nContent-Length: 100000\r\n\r\n" +
             std::string(40'000, path == "/android/same.ab" ? 'x' : 'y');
    }
    // Two files may be asked for at the same time, so the counts are changed under the lock.
    const std::scoped_lock lock(mutex_);
    continued[path] += continues ? 1 : 0;
    return {};
  };
  serve("v2", "200", "2");
  {
    Client killed(server_.Url(""));
    ASSERT_EQ(killed.Check(), VersionCheckResult::HasNewPatch);
    killed.Updater().StartUpdate();
    const auto isHalf = [&](const char* name) {
      // The file may not exist yet. With an error code, file_size returns its largest value
      // instead of throwing, and the comparison is simply false.
      std::error_code none;
      return std::filesystem::file_size(folders_.persistentData / "tmp/android" / name, none) == 40'000;
    };
    while (!isHalf("same.ab") || !isHalf("changing.ab")) killed.Frame();
  }
  // The first client is already destroyed here, in the middle of its update. Only then may the
  // server's folder and its behaviour change, or the old client could still fetch from the new
  // version.
  serve("v3", "300", "3");
  breaks = false;
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v3");
  EXPECT_EQ(continued["/android/same.ab"], 1);
  // Zero continued requests: changing.ab was loaded from the start, although 40,000 bytes of it
  // lay on disk.
  EXPECT_EQ(continued["/android/changing.ab"], 0);
  EXPECT_EQ(Read("changing.ab").back(), '3');
}

// The first part of the file comes from a server whose folder still holds the version before.
TEST_F(ResourceUpdaterTest, AFileOfTwoVersionsLeadsToAnotherCheckAndIsLoadedAgain) {
  Ship("v1", "100");
  const auto serve = [&](const char* version, const char* time) {
    Files files = MakeVersion(version);
    // The same text in v2 and v3, so the list gives the client every reason to go on with the part
    // it has.
    files["android/big.ab"] = std::string(100'000, 'n');
    Write(folder_.path / "server", files, {.TimeStamp = time});
  };
  serve("v2", "200");
  // The part consists of 'o', where the published file has 'n'. Continued, it would become 40,000
  // 'o' and 60,000 'n': the right length, but the wrong checksum. The 503 for continued requests
  // keeps it at 40,000 bytes until the client is gone.
  lie = [](const std::string& path, const std::string& request) -> std::string {
    if (path != "/android/big.ab") return {};
    if (request.find("Range: ") != request.npos) return HttpServer::Reply("503 Service Unavailable", "");
    return "HTTP/1.1 200 OK\r\nContent-Length: 100000\r\n\r\n" + std::string(40'000, 'o');
  };
  {
    Client killed(server_.Url(""));
    ASSERT_EQ(killed.Check(), VersionCheckResult::HasNewPatch);
    killed.Updater().StartUpdate();
    std::error_code none;
    while (std::filesystem::file_size(folders_.persistentData / "tmp/android/big.ab", none) != 40'000)
      killed.Frame();
  }
  lie = nullptr;
  serve("v3", "300");
  Client client(server_.Url(""));
  // The mixed file makes the first update fail with a call for another check rather than a
  // checksum failure. It must also be thrown away, or the second update would continue or reuse it
  // and fail again.
  EXPECT_EQ(client.Update(), launcher::UpdateState::CheckVersionFailed);
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v3");
  EXPECT_EQ(Read("big.ab"), std::string(100'000, 'n'));
}

// The pauses between two tries take no real time.
struct BusyServerTest : UpdateFixture {
  // Moves the clock by 100 ms in each frame, so that pauses measured with engine::Clock go by
  // while the loop runs.
  void Update(Client& client) {
    EXPECT_EQ(client.Check(), VersionCheckResult::HasNewPatch);
    // After an earlier update the last state is Completed, which would end the loop below before
    // the new update has done anything.
    client.states.clear();
    client.Updater().StartUpdate();
    while (client.states.empty() || client.states.back() == launcher::UpdateState::CheckFileSum) {
      clock.Advance(std::chrono::milliseconds(100));
      client.Frame();
    }
  }
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> clockIn{clock};
};

TEST_F(BusyServerTest, FilesAreAskedForAgainAfterABusyAnswer) {
  Ship("v1", "100");
  Serve("v2", "200");
  std::vector<std::string> answers{"429 Too Many Requests", "502 Bad Gateway", "503 Service Unavailable",
                                   "504 Gateway Timeout"};
  // Takes the answers from the back: 504, 503, 502, then 429. The fifth request finds none left
  // and gets the real file.
  lie = [&](const std::string& path, const std::string&) -> std::string {
    if (path != "/android/new/v2.ab" || answers.empty()) return {};
    const std::string status = answers.back();
    answers.pop_back();
    return HttpServer::Reply(status, "busy");
  };
  Client client(server_.Url(""));
  Update(client);
  EXPECT_EQ(client.states.back(), launcher::UpdateState::Completed);
  ExpectVersion("v2");

  // A file that is missing is no busy server.
  Serve("v3", "300");
  // Removed after publishing, so the list still names the file and the server answers that it is
  // missing. A second try could not help, hence exactly one request and a failed update.
  std::filesystem::remove(folder_.path / "server/android/new/v3.ab");
  asked_.clear();
  Update(client);
  EXPECT_EQ(client.states.back(), launcher::UpdateState::CheckSumFailed);
  EXPECT_EQ(std::ranges::count(asked_, "/android/new/v3.ab"), 1);
}

TEST_F(ResourceUpdaterTest, AVersionThatChangesDuringTheUpdateLeadsToAnotherCheck) {
  Ship("v1", "100");
  Serve("v2", "200");
  Client client(server_.Url(""));
  ASSERT_EQ(client.Check(), VersionCheckResult::HasNewPatch);
  // Replaces the version between check and update. The client holds the lists of v2 while the
  // server has the files of v3, so it must ask for a new check and install nothing.
  Serve("v3", "300");
  client.Updater().StartUpdate();
  while (client.states.empty() || client.states.back() == launcher::UpdateState::CheckFileSum) client.Frame();
  EXPECT_EQ(client.states.back(), launcher::UpdateState::CheckVersionFailed);
  ExpectVersion("v1");
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v3");
}

// A server may hold files of two versions for a while. The version file names the checksums of its
// lists, so a list from another version has to be noticed during the check, before a single bundle
// is fetched.
TEST_F(ResourceUpdaterTest, ListsOfAnotherVersionAreRefused) {
  Ship("v1", "100");
  for (const char* list : {"filelist.zip", "android/scene/scene.zip"}) {
    // Publishes v3 just to get a genuine list from it, then puts that list among the files of v2.
    // The list itself is whole and readable; it merely belongs elsewhere.
    Serve("v3", "300");
    const std::string other = engine::ReadFile(folder_.path / "server" / list);
    Serve("v2", "200");
    engine::WriteFile(folder_.path / "server" / list, other);
    Client client(server_.Url(""));
    EXPECT_EQ(client.Check(), VersionCheckResult::RemoteVersionFileNotAvailable) << list;
    // With a folder that fits together, the same client succeeds, so the refusal must not be
    // remembered.
    Serve("v3", "300");
    EXPECT_EQ(client.Check(), VersionCheckResult::HasNewPatch) << list;
  }
}

// A client that can't read the server's version file stops at each start.
TEST_F(ResourceUpdaterTest, AFirstReleaseGetsOnlyATimeStampThatClientsRead) {
  Ship("v1", "100");
  // Turns the exception of CheckRelease into a plain answer that can be compared with the
  // client's.
  const auto isAccepted = [&](const launcher::Release& release) {
    try {
      launcher::CheckRelease(folder_.path / "new", release);
      return true;
    } catch (const std::runtime_error&) {
      return false;
    }
  };
  // Doesn't say which stamps are good, only that publisher and client agree on each. The last one
  // has 20 digits and exceeds 64 bits, so it shows whether both treat an overflow alike.
  for (const char* const time : {"200", " 200", "", "2026-12-29", "2e9", "99999999999999999999"}) {
    Serve("v2", time);
    Client client(server_.Url(""));
    EXPECT_EQ(client.Check() == VersionCheckResult::HasNewPatch, isAccepted({.TimeStamp = time})) << time;
  }
}

TEST_F(ResourceUpdaterTest, PublishedFilesCanBeReadByAWebServer) {
  Serve("v1", "100");
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder_.path / "server")) {
    // The test itself wrote the bundles, for its own user alone.
    if (!entry.is_regular_file() || entry.path().extension() == ".ab") continue;
    // A web server usually runs as another user and gets at the files through the read permission
    // for others. Lists, archives and the version file must have it.
    EXPECT_NE(entry.status().permissions() & std::filesystem::perms::others_read,
              std::filesystem::perms::none)
        << entry.path();
  }
}

TEST_F(ResourceUpdaterTest, ADamagedDownloadedBundleIsFetchedAgain) {
  Ship("v1", "100");
  Serve("v2", "200");
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::Completed);
  const std::string damaged = folders_.persistentData / "android/new/v2.ab";
  // "vX" is as long as "v2", so the size gives nothing away. The damage shows when the bundle is
  // opened.
  engine::WriteFile(damaged, "vX");
  const auto opener = VTPackSystem::BundleOpener::Make();
  // Blocks until `done` is no longer false. The next start must find the outcome of this attempt,
  // so it may not begin earlier.
  opener->Open(damaged)->done.wait(false);
  asked_.clear();
  Client next(server_.Url(""));
  // With a damaged file among the downloads, the start falls back to the application's whole
  // content instead of mixing the two.
  ExpectVersion("v1");
  EXPECT_EQ(next.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
  EXPECT_TRUE(WasAsked("/android/new/v2.ab"));
  // The undamaged downloads are used again: one bad bundle costs one request, not the whole
  // version.
  EXPECT_FALSE(WasAsked("/android/ui/a b.ab"));
  EXPECT_FALSE(WasAsked("/android/scene/fight.ab"));
}

TEST_F(ResourceUpdaterTest, ANewerVersionUsesWhatWasDownloadedOfTheOneBefore) {
  Ship("v1", "100");
  Files files = MakeVersion("v2");
  files["android/old/gone.ab"] = "v2";
  files["android/ui/both.ab"] = "both";
  Write(folder_.path / "server", files, {.TimeStamp = "200"});
  // A missing fight.ab keeps the first two updates from completing, so the other files stay in the
  // staging folder and can be examined there.
  lie = [](const std::string& path, const std::string&) {
    return path.ends_with("fight.ab") ? HttpServer::Reply("404 Not Found", "") : std::string();
  };
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::CheckSumFailed);
  const Path staged = folders_.persistentData / "tmp/android";
  EXPECT_TRUE(std::filesystem::exists(staged / "old/gone.ab"));

  files = MakeVersion("v3");
  files["android/ui/both.ab"] = "both";
  Write(folder_.path / "server", files, {.TimeStamp = "300"});
  asked_.clear();
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::CheckSumFailed);
  // The file old/gone.ab isn't in v3. It has to leave the staging folder even though this update
  // fails as well, or it would later be installed with the rest.
  EXPECT_FALSE(std::filesystem::exists(staged / "old"));
  EXPECT_FALSE(WasAsked("/android/ui/both.ab"));
  lie = nullptr;
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v3");
  EXPECT_EQ(Read("ui/both.ab"), "both");
}

TEST_F(ResourceUpdaterTest, ALostConnectionLeadsToAnotherCheckAndGoesOn) {
  engine::SteppedClock clock;
  const engine::ServiceStandIn<engine::Clock> clockIn(clock);
  Ship("v1", "100");
  Serve("v2", "200");
  std::atomic<bool> lost = false;
  // Promises two bytes and sends none, as when the network fails after the headers. The version
  // file lies outside /android/ and can still be read.
  lie = [&](const std::string& path, const std::string&) -> std::string {
    return lost && path.starts_with("/android/") ? "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n" : "";
  };
  Client client(server_.Url(""));
  EXPECT_EQ(client.Check(), VersionCheckResult::HasNewPatch);
  lost = true;
  client.Updater().StartUpdate();
  while (client.states.empty()) {
    clock.Advance(std::chrono::milliseconds(100));
    client.Frame();
  }
  // Unlike a missing file, a lost connection says nothing against the content, so the answer is a
  // new check and not CheckSumFailed. The clock has to advance here for the pauses between the
  // tries to end.
  EXPECT_THAT(client.states, ElementsAre(launcher::UpdateState::CheckVersionFailed));
  lost = false;
  client.states.clear();
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
}

// Package and server have the same time stamp, 100, so a comparison of times would find nothing to
// do. The update has to run because the package still lacks the content of its archive.
TEST_F(ResourceUpdaterTest, MinimalPackageGetsItsArchiveOnce) {
  const launcher::Release release{.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}};
  Files files = MakeVersion("v2");
  // The name starts with "ui", but the folder is another one. If the archive's folders were
  // matched by bare prefix, this file would be taken for archived and would be missing afterwards.
  files["android/uimore/a.ab"] = "more";
  Write(folder_.path / "server", files, release);
  Write(folders_.shippedAssets, {{"android/new/v1.ab", "v1"}}, release);
  // Publishing the package also made an archive next to it. The application doesn't carry one, so
  // it is removed and must come from the server.
  std::filesystem::remove(folders_.shippedAssets / "android/assets.zip");
  {
    Client client(server_.Url(""));
    EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
    EXPECT_THAT(client.states,
                ElementsAre(launcher::UpdateState::CheckFileSum, launcher::UpdateState::UnzipUpdateZip,
                            launcher::UpdateState::Completed));
    ExpectVersion("v2");
    EXPECT_EQ(Read("uimore/a.ab"), "more");
    EXPECT_FALSE(WasAsked("/android/ui/same.ab"));
  }
  Client next(server_.Url(""));
  EXPECT_EQ(next.Check(), VersionCheckResult::IsLatestVersion);
}

TEST_F(ResourceUpdaterTest, AnArchiveOfAllFoldersLeavesNoFilesToDownload) {
  // An empty folder name is the prefix of every path, so the archive holds the whole content and
  // no bundle needs a request of its own.
  const launcher::Release release{.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {""}};
  Write(folder_.path / "server", MakeVersion("v2"), release);
  Write(folders_.shippedAssets, {{"android/new/v1.ab", "v1"}}, release);
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
  EXPECT_FALSE(WasAsked("/android/new/v2.ab"));
}

TEST_F(ResourceUpdaterTest, LittleContentFollowsArchivesOfOtherFolders) {
  struct Step {
    const char *version, *mode;
    std::vector<std::string> folders;
  };
  // Each row is one installation living through several releases that change the package mode and
  // the archive's folders. What the last archive covered must not be mistaken for what the new one
  // covers.
  const std::vector<Step> histories[] = {
      {{"v2", "2", {"new"}}, {"v3", "2", {"ui"}}},
      {{"v2", "1", {}}},
      {{"v2", "1", {"new"}}, {"v3", "1", {}}},
      // The last archive equals the first one, but was replaced meanwhile.
      {{"v2", "2", {"ui"}}, {"v3", "1", {}}, {"v3", "2", {}}, {"v2", "2", {"ui"}}},
  };
  for (const std::vector<Step>& history : histories) {
    std::filesystem::remove_all(folders_.persistentData);
    std::filesystem::create_directories(folders_.persistentData);
    Write(folders_.shippedAssets, {{"android/new/v1.ab", "v1"}},
          {.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}});
    std::string done;
    for (const Step& step : history) {
      done += std::string(" ") + step.version + "/" + step.mode;
      // Each step adds five characters such as " v2/2", so the time stamps are 105, 110, 115 and
      // so on: newer than the package's 100 and rising.
      const std::string time = std::to_string(100 + done.size());
      Write(folder_.path / "server", MakeVersion(step.version),
            {.TimeStamp = time, .PackageMode = step.mode, .UpdateZipFolders = step.folders});
      Client client(server_.Url(""));
      const launcher::UpdateState end = client.Update();
      EXPECT_TRUE(end == launcher::UpdateState::Completed || end == launcher::UpdateState::Check) << done;
      // Names the history so far in failures of ExpectVersion, which knows nothing of the steps.
      SCOPED_TRACE(done);
      ExpectVersion(step.version);
    }
  }
}

// The application's list was published before the archive's folders were deleted from it.
TEST_F(ResourceUpdaterTest, ListedFilesThatTheApplicationLacksAreFetched) {
  for (const std::vector<std::string>& folders : {std::vector<std::string>{"new"}, {}}) {
    std::filesystem::remove_all(folders_.persistentData);
    std::filesystem::create_directories(folders_.persistentData);
    Write(folders_.shippedAssets, MakeVersion("v1"),
          {.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}});
    for (const char* deleted : {"ui", "scene"})
      std::filesystem::remove_all(folders_.shippedAssets / "android" / deleted);
    Files files = MakeVersion("v2");
    // A text of v1 inside version v2: this is the file that the lists alone would let pass, while
    // its folder has been deleted from the application.
    files["android/scene/fight.ab"] = "fightv1";
    Write(folder_.path / "server", files, {.TimeStamp = "200", .UpdateZipFolders = folders});
    Client client(server_.Url(""));
    EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
    // Read expects names without the leading folder. The size of the literal is 9 with its final
    // zero, so 8 characters are cut off: "android/ui/a b.ab" becomes "ui/a b.ab".
    for (const auto& [name, content] : files)
      EXPECT_EQ(Read(name.substr(sizeof("android/") - 1)), content) << name;
    EXPECT_EQ(client.Check(), VersionCheckResult::IsLatestVersion);
  }
}

TEST_F(ResourceUpdaterTest, ArchiveWithoutChecksumIsRefused) {
  const launcher::Release release{.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}};
  Write(folder_.path / "server", MakeVersion("v2"), release);
  Write(folders_.shippedAssets, {{"android/new/v1.ab", "v1"}}, release);
  const Path version = folder_.path / "server/version.xml";
  std::string text = engine::ReadFile(version);
  const size_t checksum = text.find("UpdateZipMD5=");
  // Removes the whole attribute, from its name up to the next one. This relies on UpdateZipFolders
  // following UpdateZipMD5 in the written file.
  engine::WriteFile(version, text.erase(checksum, text.find("UpdateZipFolders=") - checksum));
  EXPECT_EQ(Client(server_.Url("")).Check(), VersionCheckResult::RemoteVersionFileNotAvailable);
}

// The package is from time 200 and the server's archive from 100. The older archive must still be
// fetched, since the package can't run without it, and then be kept at later starts although the
// package is newer.
TEST_F(ResourceUpdaterTest, PackageNewerThanTheServerGetsItsArchiveOnce) {
  launcher::Release release{.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}};
  Write(folder_.path / "server", MakeVersion("v2"), release);
  release.TimeStamp = "200";
  Write(folders_.shippedAssets, {{"android/new/v1.ab", "v1"}}, release);
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::Completed);
  asked_.clear();
  {
    Client next(server_.Url(""));
    EXPECT_EQ(next.Check(), VersionCheckResult::IsLatestVersion);
    EXPECT_EQ(Read("ui/a b.ab"), "v2");
  }
  // A newer package yet starts with its own.
  release.TimeStamp = "300";
  Write(folders_.shippedAssets, {{"android/new/v3.ab", "v3"}}, release);
  Client newest("");
  EXPECT_TRUE(std::filesystem::is_empty(folders_.persistentData));
}

// An empty version file and one whose package mode is no number. Neither may stop the launcher for
// good: the content is installed again over what can't be identified.
TEST_F(ResourceUpdaterTest, DamagedVersionFilesOfTheContentMeanNewContent) {
  const launcher::Release release{.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}};
  Write(folder_.path / "server", MakeVersion("v2"), release);
  Write(folders_.shippedAssets, {{"android/new/v1.ab", "v1"}}, release);
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::Completed);
  for (const char* damaged : {"", "<root><version TimeStamp=\"100\" PackageMode=\"small\"/></root>"}) {
    engine::WriteFile(folders_.persistentData / "version.xml", damaged);
    Client client(server_.Url(""));
    EXPECT_EQ(client.Update(), launcher::UpdateState::Completed) << damaged;
    EXPECT_EQ(Read("ui/a b.ab"), "v2") << damaged;
  }
}

// A file system of 8 MB. Only root can create it.
struct SmallDisk {
  // A failure in the chain of commands leaves `mounted` false, and the tests then skip themselves.
  // The option -m 0 reserves no blocks for root, so the free room that is measured can be used in
  // full. The folder is the one the client keeps its data in, which the mount then covers.
  explicit SmallDisk(const std::filesystem::path& folder) : image(folder / "disk"), path(folder / "data") {
    std::filesystem::create_directories(path);
    const std::string make = "truncate -s 8M '" + image.string() + "' && mkfs.ext4 -q -m 0 '" +
                             image.string() + "' && mount -o loop '" + image.string() + "' '" +
                             path.string() + "'";
    mounted = std::system((make + " 2>/dev/null").c_str()) == 0;
    // A new ext4 file system brings this folder along; without it the disk looks like an empty
    // data folder.
    if (mounted) std::filesystem::remove_all(path / "lost+found");
  }
  // Unmounting fails while a file on the disk is open. A Client must therefore be destroyed first,
  // which the tests ensure by declaring it after the disk.
  ~SmallDisk() {
    if (mounted && std::system(("umount '" + path.string() + "'").c_str()) != 0)
      ADD_FAILURE() << "the small disk stays mounted";
  }
  // Leaves so much room, or makes all of it free again.
  void Fill(std::optional<uintmax_t> room) const {
    // The filler lies on the small disk itself. An earlier one is removed first, so that the room
    // is counted anew and can also grow.
    const std::filesystem::path filler = path.parent_path() / "data/other";
    std::filesystem::remove(filler);
    if (!room) return;
    std::ofstream file(filler, std::ios::binary);
    const std::string block(1024, 'x');
    // Flushes each kilobyte, so that the next measurement counts it. The loop also ends when a
    // write fails, which matters for a room of 0.
    while (std::filesystem::space(path).available > *room && file.write(block.data(), 1024).flush()) {
    }
  }
  const std::filesystem::path image, path;
  bool mounted = false;
};

TEST_F(ResourceUpdaterTest, HoweverFullTheDiskTheContentIsWhole) {
  Ship("v1", "100");
  Files files = MakeVersion("v2");
  // Spreads 300 small files over 20 folders, 15 in each: number 23 goes to android/more3/23. The
  // update has many separate steps at which the room can run out.
  for (int i = 0; i < 300; ++i)
    files["android/more" + std::to_string(i % 20) + "/" + std::to_string(i)] = "v2";
  Write(folder_.path / "server", files, {.TimeStamp = "200"});
  int installed = 0, refused = 0;
  // The values lie closest together between 1200 and 1400 KB, to hit different late steps of the
  // update. Each gets a disk of its own, so no pass profits from the one before.
  for (const int kilobytes : {0, 4, 40, 400, 1200, 1280, 1300, 1320, 1340, 1360, 1400, 1500, 3000}) {
    const SmallDisk disk(folder_.path);
    if (!disk.mounted) GTEST_SKIP() << "no disk can be mounted here";
    disk.Fill(static_cast<uintmax_t>(kilobytes) << 10);
    {
      Client client(server_.Url(""));
      const bool done = client.Update() == launcher::UpdateState::Completed;
      ++(done ? installed : refused);
      // Either the update completes or it blames the disk; another kind of failure would mislead
      // the player. In both cases one whole version must be readable, the new or the old.
      EXPECT_TRUE(done || VTPackSystem::ResourceUpdater::IsDiskFull()) << kilobytes;
      ExpectVersion(done ? "v2" : "v1");
    }
    disk.Fill(std::nullopt);
    Client next(server_.Url(""));
    // Where the first client has finished, there is nothing left to install, so this excludes
    // failure instead of demanding a certain state.
    EXPECT_NE(next.Update(), launcher::UpdateState::CheckSumFailed) << kilobytes;
    ExpectVersion("v2");
  }
  // Shows that the chosen sizes cover both outcomes. If all passes ended alike, the loop would
  // prove little.
  EXPECT_GT(installed, 0);
  EXPECT_GT(refused, 3);
}

TEST_F(ResourceUpdaterTest, AnArchiveTooLargeForTheDiskIsReportedAsAFullDisk) {
  const SmallDisk disk(folder_.path);
  if (!disk.mounted) GTEST_SKIP() << "no disk can be mounted here";
  launcher::Release release{.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}};
  Write(folders_.shippedAssets, MakeVersion("v1"), release);
  release.TimeStamp = "200";
  Files files = MakeVersion("v2");
  // The bundle alone is 4 MB, and the disk is left with 2 MB, so the unpacked content can't fit.
  files["android/ui/big.ab"] = std::string(size_t{4} << 20, 'x');
  Write(folder_.path / "server", files, release);
  disk.Fill(uintmax_t{2} << 20);
  Client client(server_.Url(""));
  bool full = false;
  // Takes the place of the current handler, so it must be set after the Client exists and has to
  // record the states itself. IsDiskFull is read inside the call because that is the moment when
  // the launcher has to choose its message.
  VTPackSystem::ResourceUpdater::onState = [&](launcher::UpdateState state) {
    full = VTPackSystem::ResourceUpdater::IsDiskFull();
    client.states.push_back(state);
  };
  EXPECT_EQ(client.Update(), launcher::UpdateState::CheckSumFailed);
  EXPECT_TRUE(full);
  EXPECT_FALSE(std::filesystem::exists(disk.path / "unpacked"));
  disk.Fill(std::nullopt);
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
}

// Removing old downloads must not need room for a new file first. With a full disk that would
// fail, and the v2 files would stay in the way of the newer application.
TEST_F(ResourceUpdaterTest, OldContentGoesEvenFromAFullDisk) {
  const SmallDisk disk(folder_.path);
  if (!disk.mounted) GTEST_SKIP() << "no disk can be mounted here";
  Ship("v1", "100");
  Serve("v2", "200");
  EXPECT_EQ(Client(server_.Url("")).Update(), launcher::UpdateState::Completed);
  Ship("v3", "300");
  disk.Fill(0);
  Client next("");
  ExpectVersion("v3");
  EXPECT_FALSE(std::filesystem::exists(disk.path / "android"));
}

// ---- Wrong answers of the server: the update must stop, log the cause and keep the old content.

struct LyingServerTest : UpdateFixture {
  void Begin() {
    Ship("v1", "100");
    Serve("v2", "200");
  }
  // Runs one update and expects it to fail with `cause` in the log. A wrong list or version file
  // stops the check before any state is reported, so an empty list of states counts as refused
  // too. The inner block ends the first client before the second starts, which then shows that v1
  // is still there after a restart.
  void ExpectRefused(const std::string& cause, const std::string& url = {}) {
    const engine::LogCapture log;
    {
      Client client(url.empty() ? server_.Url("") : url);
      const launcher::UpdateState end = client.Update();
      EXPECT_TRUE(end == launcher::UpdateState::CheckSumFailed || client.states.empty());
      EXPECT_FALSE(end == launcher::UpdateState::Completed);
    }
    EXPECT_TRUE(log.Contains(cause)) << cause;
    Client next("");
    ExpectVersion("v1");
  }
  void WriteList(const std::string& text) {
    // As an older server, whose version file doesn't tell which lists belong to it.
    const Path version = folder_.path / "server/version.xml";
    // With the checksum left in place, the changed list would be refused for not matching, and the
    // cause that a test is after would not be reached.
    engine::WriteFile(
        version, std::regex_replace(engine::ReadFile(version), std::regex("filelistMD5=\"[0-9a-f]*\""), ""));
    engine::WriteFile(folder_.path / "server/filelist.zip", ZipText({{"filelist.txt", text}}));
  }
};

TEST_F(LyingServerTest, WrongContent) {
  Begin();
  // Changed after publishing, so the list keeps the old checksums. The length is the same, which
  // leaves the checksum as the one thing that differs.
  engine::WriteFile(folder_.path / "server/android/ui/a b.ab", "vX");
  engine::WriteFile(folder_.path / "server/android/new/v2.ab", "vX");
  ExpectRefused("md5check failed");
  // All wrong files are gone, so the next attempt fetches each again.
  Serve("v2", "200");
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
}

TEST_F(LyingServerTest, NamesThatLeadElsewhere) {
  // Covers paths that climb out of the folder, an absolute one, and names inside the data folder
  // that belong to the updater itself. The last begins with the right folder and leaves it again,
  // so a look at the prefix isn't enough.
  for (const char* name : {"../../out.ab", "/tmp/out.ab", "tmp/x", "pending", "android/../../x"}) {
    Begin();
    WriteList(std::string(name) + "|1|00000000000000000000000000000000\n");
    ExpectRefused("no file of the content");
  }
  EXPECT_FALSE(std::filesystem::exists(folder_.path / "out.ab"));
}

TEST_F(LyingServerTest, BrokenLists) {
  struct Case {
    const char *text, *cause;
  };
  // The rows are an empty checksum, a missing third field, and a size that is no number. Each has
  // its own cause, so the log tells them apart.
  for (const Case& each :
       {Case{"android/a.ab|1|\n", "has no checksum"}, Case{"android/a.ab|1", "three fields"},
        Case{"android/a.ab|many|0\n", "cannot be used"}}) {
    Begin();
    WriteList(each.text);
    ExpectRefused(each.cause);
  }
  Begin();
  engine::WriteFile(folder_.path / "server/filelist.zip", ZipText({{"other.txt", ""}}));
  ExpectRefused("no readable filelist.txt");
  Begin();
  const std::string zip = engine::ReadFile(folder_.path / "server/filelist.zip");
  // A zip keeps its directory at the end, so the first half can't be opened even though its data
  // starts out correctly.
  engine::WriteFile(folder_.path / "server/filelist.zip", zip.substr(0, zip.size() / 2));
  ExpectRefused("no readable filelist.txt");
  Begin();
  std::filesystem::remove(folder_.path / "server/android/scene/scene.zip");
  ExpectRefused("could not be fetched");
  Begin();
  engine::WriteFile(folder_.path / "server/version.xml", "<root><version TimeStamp=");
  ExpectRefused("version.xml cannot be used");
  Begin();
  Write(folder_.path / "server", MakeVersion("v2"), {.TimeStamp = "200", .PackageMode = "small"});
  ExpectRefused("version.xml cannot be used");
}

TEST_F(LyingServerTest, BodiesWithoutEnd) {
  Begin();
  // Sends 5 MB for a bundle of two bytes. The client must stop at the listed size instead of
  // filling the disk first and checking afterwards.
  lie = [](const std::string& path, const std::string&) {
    return path == "/android/new/v2.ab" ? HttpServer::Reply("200 OK", std::string(5 << 20, 'x'))
                                        : std::string();
  };
  ExpectRefused("more than its list says");
  // No list gives the size of the version file, so a limit of the client's own has to end these 40
  // MB.
  lie = [](const std::string& path, const std::string&) {
    return path == "/version.xml" ? HttpServer::Reply("200 OK", std::string(40 << 20, ' ')) : std::string();
  };
  ExpectRefused("WebRequestFile error");
}

// Makes the system refuse larger files than `size`. For the program, this is like a full disk.
struct FullDisk {
  explicit FullDisk(rlim_t size) {
    // By default this signal ends the process. Ignored, it makes the write fail with an error,
    // which the updater can then handle.
    signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before);
    // Lowers the soft limit and keeps the hard one, so the destructor may raise it again without
    // special rights.
    const rlimit limit{size, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
  rlimit before{};
};

TEST_F(LyingServerTest, FullDiskKeepsTheOldContent) {
  Begin();
  // Written before the limit is set, because the limit holds for the whole process, including the
  // test's own writes. At 200,000 bytes the file is twice what the client may write later.
  engine::WriteFile(folder_.path / "server/android/big.ab", std::string(200'000, 'x'));
  launcher::Publish(folder_.path / "server", {.TimeStamp = "200"});
  {
    const FullDisk disk(100'000);
    ExpectRefused("could not write");
  }
  // There is room again.
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
}

TEST_F(LyingServerTest, ArchiveStaysWhereTheDiskIsTooFullToUnpackIt) {
  Write(folders_.shippedAssets, MakeVersion("v1"),
        {.TimeStamp = "100", .PackageMode = "2", .UpdateZipFolders = {"ui"}});
  Files files = MakeVersion("v2");
  files["android/ui/big.ab"] = std::string(200'000, 'x');
  Write(folder_.path / "server", files, {.TimeStamp = "200", .PackageMode = "2", .UpdateZipFolders = {"ui"}});
  {
    // The 200,000 equal bytes shrink to far less than the limit inside the archive. The download
    // succeeds, then unpacking fails at big.ab. The archive is good, so it is kept for the next
    // start.
    const FullDisk disk(100'000);
    ExpectRefused("could not be unpacked");
  }
  EXPECT_TRUE(std::filesystem::exists(folders_.persistentData / "tmp/android/assets.zip"));
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  EXPECT_EQ(Read("ui/big.ab").size(), 200'000u);
}

TEST_F(LyingServerTest, ShortAnswersSpoilNoLaterStart) {
  Begin();
  // Sends a complete answer of one byte where the list says two. The byte must not be left behind
  // in a way that spoils the next download.
  lie = [](const std::string& path, const std::string&) {
    return path == "/android/new/v2.ab" ? HttpServer::Reply("200 OK", "v") : std::string();
  };
  ExpectRefused("shorter than");
  lie = nullptr;
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
}

TEST_F(LyingServerTest, RangesIgnored) {
  Begin();
  // A begun file of one byte, for which the client would ask for the rest. The server sends the
  // whole file with status 200 instead, so the client must start the file over; appending would
  // give "?v2".
  engine::WriteFile(folders_.persistentData / "tmp/android/new/v2.ab", "?");
  lie = [&](const std::string& path, const std::string&) {
    return path == "/android/new/v2.ab" ? HttpServer::Reply("200 OK", "v2") : std::string();
  };
  Client client(server_.Url(""));
  EXPECT_EQ(client.Update(), launcher::UpdateState::Completed);
  ExpectVersion("v2");
}

TEST_F(LyingServerTest, LeavesEncryption) {
  Begin();
  launcher::PatchServer::allowPlainHttp = false;
  ExpectRefused("not be encrypted");
  // An encrypted server that redirects each request to the plain one, keeping the path. Following
  // it would carry the download out of the encryption.
  HttpServer secure(
      [&](const std::string& request) {
        return HttpServer::Reply("302 Found", "",
                                 "Location: " + server_.Url(HttpServer::Path(request)) + "\r\n");
      },
      HttpServer::Scheme::Https);
  // Makes the client accept the test server's certificate. Otherwise the connection itself would
  // fail and the redirect would not be tested.
  launcher::PatchServer::certificateFile = secure.CertificateFile();
  ExpectRefused("WebRequestFile error", secure.Url(""));
  launcher::PatchServer::certificateFile.clear();
  // Neither the plain address nor the redirect led to a single request at the plain server.
  EXPECT_TRUE(asked_.empty());
}

TEST_F(LyingServerTest, ArchiveThatGrowsWithoutEnd) {
  const launcher::Release release{.TimeStamp = "200", .PackageMode = "2", .UpdateZipFolders = {"ui"}};
  Ship("v1", "100");
  Write(folders_.shippedAssets, MakeVersion("v1"), {.TimeStamp = "100", .PackageMode = "2"});
  Files files = MakeVersion("v2");
  // 80 MB of zeros pack to well below a hundredth of their size, so the archive passes as a small
  // download and the limit has to act during unpacking.
  files["android/ui/zeros"] = std::string(size_t{80} << 20, '\0');
  Write(folder_.path / "server", files, release);
  ExpectRefused("more than a hundred times");
  EXPECT_FALSE(std::filesystem::exists(folders_.persistentData / "unpacked"));
}

}  // namespace

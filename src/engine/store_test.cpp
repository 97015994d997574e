/*
 * Checks that settings survive a restart, a damaged file and a quick series of writes, and that a
 * failed write leaves nothing behind. The tests use real files in temporary folders and open a
 * second Store on the same path to see what reached the disk. Closing a store by its scope
 * matters, since its destructor waits for the last write.
 */
#include "engine/store.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/testing.h"

namespace cr {
namespace {

TEST(Store, KeepsValuesAndOutlivesADamagedFile) {
    TemporaryFolder folder;
    std::string file = folder / "data/settings";
    {
        Store s(file);
        s.SetInt("big", INT64_MIN);
        s.SetInt("zero", 0);
        s.SetText("name", "\"राम\"\n\xff");
        s.Save();
        EXPECT_EQ(s.GetInt("name", 5), 5) << "of another kind";
        EXPECT_EQ(s.GetText("none", "x"), "x");
        s.SetInt("zero", 7);
        s.Delete("big");
        // The second write: the file saved above, with zero as 0 and big still in it, becomes
        // ".before".
        s.Frame();  // written by the end
    }
    {
        Store s(file);
        EXPECT_EQ(s.GetInt("zero"), 7);
        EXPECT_FALSE(s.Has("big"));
        EXPECT_EQ(s.GetText("name"), "\"राम\"\n\uFFFD");
    }
    std::string whole = folder.Read("data/settings");
    folder.Write("data/settings", whole.substr(0, whole.size() / 2));
    for (int start = 0; start < 2; ++start) {  // a second start before anything was saved finds them too
        LogLines log;
        Store s(file);
        EXPECT_EQ(s.GetInt("zero", 1), 0) << "the file before it";
        EXPECT_EQ(s.GetInt("big"), INT64_MIN);
        EXPECT_THAT(log.All(), testing::HasSubstr(file + " is damaged"));
        // Only the second start writes. Its 8 goes to the main file, while ".before" must keep its
        // 0 for the check below.
        if (start) s.SetInt("zero", 8), s.Frame();
    }
    folder.Write("data/settings", "[]");
    LogLines log;
    EXPECT_EQ(Store(file).GetInt("zero"), 0) << "the damaged file never replaced the good one before it";
    folder.Write("data/settings.before", "{\"zero\": 1.5}");
    EXPECT_FALSE(Store(file).Has("zero"));
}

TEST(Store, TheLastWriteWins) {
    TemporaryFolder folder;
    const std::string file = folder / "settings";
    for (int round = 0; round < 5; ++round) {
        {
            Store s(file);
            for (int i = 0; i < 50; ++i) {
                s.SetInt("n", round * 50 + i);
                s.Frame();
                // Only step 20 waits for the disk; the other texts may be replaced by newer ones
                // before they are written.
                if (i != 20) continue;
                s.Save();
                EXPECT_EQ(Store(file).GetInt("n"), round * 50 + i) << "at once";
            }
        }
        EXPECT_EQ(Store(file).GetInt("n"), round * 50 + 49);
    }
}

TEST(Store, WritesWholeFilesOrNone) {
    TemporaryFolder folder;
    // Makes "file" a folder, so that the rename onto it fails as the last step, when the temporary
    // file already exists.
    folder.Write("file/inside", "");
    LogLines log;
    EXPECT_FALSE(WriteFileWhole(folder / "file", "new"));
    EXPECT_EQ(log.Count(), 1u);
    EXPECT_TRUE(WriteFileWhole(folder / "secret", "new", true));
    EXPECT_EQ(std::filesystem::status(folder / "secret").permissions(), std::filesystem::perms(0600));
    int files = 0;
    for (auto& e : std::filesystem::directory_iterator(folder.GetPath())) files += e.exists();
    EXPECT_EQ(files, 2) << "nothing temporary is left";
}

}  // namespace
}  // namespace cr

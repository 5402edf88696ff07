#include "Surroundings.h"

#include <gtest/gtest.h>

#include <fstream>

TEST(Surroundings, ReadsWholeFilesOrNothing) {
    const std::filesystem::path folder = testing::TempDir();
    const std::filesystem::path path = folder / "surroundings-test.dat";
    const std::string content("a\r\n\0\x1A z", 7);
    std::ofstream(path, std::ios::binary) << content;
    EXPECT_EQ(Surroundings().ReadFile(path), content);
    std::filesystem::remove(path);
    EXPECT_EQ(Surroundings().ReadFile(path), std::nullopt);
    EXPECT_EQ(Surroundings().ReadFile(folder), std::nullopt);
}

TEST(Surroundings, KnowsTheProgramFolder) {
    EXPECT_TRUE(std::filesystem::exists(Surroundings().ProgramFolder() / "tests_engine"));
}

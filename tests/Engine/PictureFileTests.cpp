#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Engine/Picture.h"
#include "TestSupport.h"

using namespace Tornik;

TEST(Picture, ComesBackFromItsPngAsItWas)
{
    Picture picture(3, 2, {10, 20, 30, 40});
    picture.At(2, 1) = {255, 0, 128, 255};
    const Tests::TemporaryFolder folder;
    picture.SavePng(folder.File("picture.png"));
    const Picture read = Picture::Load(folder.File("picture.png"));
    EXPECT_EQ(read.Width, 3);
    EXPECT_EQ(read.Pixels, picture.Pixels);
}

TEST(Picture, ReadsJpeg)
{
    const Picture picture = Picture::Load(Tests::SourceFile("tests/Engine/Fixtures/halves.jpg")); // red above blue
    ASSERT_EQ(picture.Height, 16);
    EXPECT_GT(picture.At(3, 3).R, 240);
    EXPECT_GT(picture.At(3, 12).B, 240);
    EXPECT_EQ(picture.At(3, 3).A, 255);
}

// News bring pictures from outside: none of these may do more than fail, by name.
TEST(Picture, BrokenFilesFailWithTheirName)
{
    const auto png = Picture(40, 40, {1, 2, 3, 255}).ToPng();
    auto huge = png;
    huge[16] = huge[20] = 0x7F; // claims two thousand million pixels a side
    const auto jpeg = Files::ReadBytes(Tests::SourceFile("tests/Engine/Fixtures/halves.jpg"));
    const std::vector<std::vector<std::uint8_t>> files = {
        {}, {'G', 'I', 'F'}, {png.begin(), png.begin() + 50}, huge, {jpeg.begin(), jpeg.begin() + 40}};
    for (const auto& file : files)
    {
        try
        {
            (void)Picture::Decode(file, "news.png");
            ADD_FAILURE() << "a file of " << file.size() << " bytes was read";
        }
        catch (const FileError& error)
        {
            EXPECT_THAT(error.what(), testing::StartsWith("news.png: "));
        }
    }
}

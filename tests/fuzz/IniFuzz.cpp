#include "Exceptions.h"
#include "FileNames.h"
#include "Fuzz.h"
#include "IniFile.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>

std::vector<QByteArray> Seeds() {
    return {"; settings\r\n[Game]\r\nName=\" Big \"\r\nPlayers=10\r\n\r\n[Speed]\r\nDelay=0x64",
            "\xEF\xBB\xBF[A]\nx=1\n[B]\ny='2'\nno key\n[A]\nz=\n"};
}

// Whatever else is in the file, what is written can be read, and the rest stays.
int TestOneInput(const uint8_t* data, size_t size) {
    // Each save waits for the disk, unless the file is in memory.
    static const QTemporaryDir folder((QFileInfo("/dev/shm").isWritable() ? "/dev/shm" : QDir::tempPath()) +
                                      "/ini-XXXXXX");
    const QString fileName = folder.filePath("settings");
    const QByteArray content(reinterpret_cast<const char*>(data), qsizetype(size));
    WriteWholeFile(fileName, content);
    TIniFile ini(fileName);
    const QString other = ini.ReadString("Game", "Players", "none");
    for (const QString value : {" a; 'b'=", ""}) {
        ini.WriteString("Game", "Name", value);
        Require(ini.ReadString("Game", "Name", "none") == value, "the value reads back in another way");
    }
    Require(ini.ReadString("Game", "Players", "none") == other, "another value has changed");
    Require(ReadWholeFile(fileName).count('\n') >= content.count('\n'), "lines are missing");
    ini.EraseSection("Game");
    Require(ini.ReadSection("Game").isEmpty(), "the section is still there");
    return 0;
}

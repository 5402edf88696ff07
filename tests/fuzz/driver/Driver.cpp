#include "FileNames.h"
#include "Fuzz.h"
#include "ScriptDesktop.h"
#include "SourceFolder.h"

#include <QDir>
#include <QGuiApplication>
#include <QTemporaryDir>

#include <cctype>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <string>

// What all fuzzers share. With libFuzzer it only brings the seeds. Without, it is the program:
//
//     fuzz_... [runs] [first run]     the seeds, then the seeds changed at random, each run in its own way
//     fuzz_... <file>...              these files

std::vector<QByteArray> FilesLike(const QString& pattern) {
    const QDir folder(QString(SourceFolder) + "/" + ExtractFilePath(pattern));
    std::vector<QByteArray> contents;
    for (const QString& name : folder.entryList({pattern.section('/', -1)}, QDir::Files, QDir::Name))
        contents.push_back(ReadWholeFile(folder.filePath(name)));
    return contents;
}

void Require(bool condition, const char* text) {
    if (condition)
        return;
    std::fprintf(stderr, "%s\n", text);
    std::abort();
}

namespace {

void Start(int& argc, char** argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qInstallMessageHandler(
        [](QtMsgType, const QMessageLogContext&, const QString&) {}); // of damaged pictures
    static QGuiApplication application(argc, argv);
    SetDesktop(&desktop);
    SetClock(&desktop.Clock);
}

} // namespace

#ifdef WITH_LIBFUZZER

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    return TestOneInput(data, size);
}

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
    Start(*argc, *argv);
    static const QTemporaryDir folder;
    static std::string seedFiles = "-seed_inputs=";
    int number = 0;
    for (const QByteArray& seed : Seeds()) {
        const QString name = folder.filePath(QString::number(++number));
        WriteWholeFile(name, seed);
        seedFiles += (number > 1 ? "," : "") + name.toStdString();
    }
    static std::vector<char*> arguments(*argv, *argv + *argc);
    arguments.insert(arguments.begin() + 1, seedFiles.data());
    *argc = int(arguments.size());
    arguments.push_back(nullptr);
    *argv = arguments.data();
    return 0;
}

#else

// So that a sanitizer that found something ends the program as a failed Require does.
extern "C" const char* __asan_default_options() {
    return "abort_on_error=1";
}
extern "C" const char* __ubsan_default_options() {
    return "abort_on_error=1:print_stacktrace=1";
}

namespace {

QByteArray Input; // of the run

void KeepInput(int) {
    std::signal(SIGABRT, SIG_DFL);
    if (FILE* file = std::fopen("fuzz-input", "wb")) {
        std::fwrite(Input.constData(), 1, size_t(Input.size()), file);
        std::fclose(file);
        std::fputs("the input is in the file \"fuzz-input\"\n", stderr);
    }
    std::abort();
}

void Run(const QByteArray& input) {
    Input = input;
    TestOneInput(reinterpret_cast<const uint8_t*>(Input.constData()), size_t(Input.size()));
}

// Where the line begins that a place lies in.
qsizetype LineStart(const QByteArray& text, qsizetype place) {
    return place > 0 ? text.lastIndexOf('\n', place - 1) + 1 : 0;
}

QByteArray LineAt(const QByteArray& text, qsizetype place) {
    const qsizetype start = LineStart(text, place), end = text.indexOf('\n', place);
    return text.mid(start, end < 0 ? -1 : end + 1 - start);
}

// A seed with some bytes, numbers and lines changed, left out, repeated or taken from another one.
QByteArray Changed(const std::vector<QByteArray>& seeds, unsigned number) {
    std::mt19937 random(number);
    const auto below = [&random](qsizetype limit) { return limit > 0 ? qsizetype(random() % limit) : 0; };
    constexpr const char* edgeNumbers[] = {"-1", "0", "70000", "2147483647", "-2147483648", "1e300"};
    constexpr char edges[] = {0, 1, '\x7F', '\x80', '\xFF', '\n', '\'', '='};

    QByteArray input = seeds[below(seeds.size())];
    for (qsizetype left = 1 + below(4); left > 0; --left) {
        const qsizetype place = below(input.size());
        const qsizetype length = below(std::min<qsizetype>(input.size() - place, 1 + below(64)));
        const QByteArray& other = seeds[below(seeds.size())];
        switch (random() % 9) {
        case 0:
            if (!input.isEmpty())
                input[place] = char(input[place] ^ 1 << below(8));
            break;
        case 1:
            input.replace(place, 1, QByteArray(1 + below(4), edges[below(sizeof edges)]));
            break;
        case 2:
            input.remove(place, length);
            break;
        case 3:
            input.insert(place, input.mid(place, length).repeated(1 + below(3)));
            break;
        case 4:
            input.insert(place, other.mid(below(other.size()), 1 + below(64)));
            break;
        case 5:
            if (below(4) == 0)
                input.truncate(place);
            break;
        case 6:
            input.insert(LineStart(input, place), LineAt(other, below(other.size())));
            break;
        case 7:
            input.remove(LineStart(input, place), LineAt(input, place).size());
            break;
        case 8: {
            qsizetype start = place;
            while (start < input.size() && !std::isdigit(uchar(input[start])))
                ++start;
            qsizetype end = start;
            while (end < input.size() && std::isdigit(uchar(input[end])))
                ++end;
            input.replace(start, end - start, edgeNumbers[below(std::size(edgeNumbers))]);
            break;
        }
        }
    }
    return input;
}

} // namespace

int main(int argc, char** argv) {
    Start(argc, argv);
    std::signal(SIGABRT, KeepInput);
    if (argc > 1 && FileExists(argv[1])) {
        for (int i = 1; i < argc; ++i)
            Run(ReadWholeFile(argv[i]));
        return 0;
    }
    const std::vector<QByteArray> seeds = Seeds();
    const int runs = argc > 1 ? std::atoi(argv[1]) : 100'000;
    const int first = argc > 2 ? std::atoi(argv[2]) : 0;
    for (const QByteArray& seed : seeds)
        Run(seed);
    for (int i = 0; i < runs; ++i)
        Run(Changed(seeds, unsigned(first + i)));
}

#endif

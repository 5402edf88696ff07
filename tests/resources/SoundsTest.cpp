#include "Resources.h"

#include <QDir>
#include <QFile>
#include <QtEndian>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <vector>

namespace {

constexpr int HeaderSize = 44;

std::vector<int> SamplesOf(const QByteArray& wave) {
    std::vector<int> samples;
    for (qsizetype at = HeaderSize; at + 1 < wave.size(); at += 2)
        samples.push_back(qFromLittleEndian<qint16>(wave.constData() + at));
    return samples;
}

// The level of the loudest stretch of 50 milliseconds, in decibels below full scale.
double LoudestLevel(const std::vector<int>& samples, int rate) {
    const size_t window = rate / 20;
    double energy = 0;
    double loudest = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        energy += std::pow(samples[i] / 32768.0, 2);
        if (i >= window)
            energy -= std::pow(samples[i - window] / 32768.0, 2);
        loudest = std::max(loudest, energy);
    }
    return 10 * std::log10(loudest / window);
}

TEST(Sounds, AreShortEquallyLoudAndWithoutClicks) {
    InitResources();
    const QStringList names = QDir(":/waves").entryList(QDir::Files, QDir::Name);
    EXPECT_EQ(names.join(' '),
              "bet1 bet2 bet3 bet4 check1 check2 deal1 deal2 deal3 deal4 deal5 fold1 fold2 fold3 "
              "fold4 raise1 raise2 raise3 suffle1 suffle2");
    for (const QString& name : names) {
        SCOPED_TRACE(name.toStdString());
        QFile file(":/waves/" + name);
        ASSERT_TRUE(file.open(QIODevice::ReadOnly));
        const QByteArray wave = file.readAll();
        ASSERT_GT(wave.size(), HeaderSize);
        EXPECT_EQ(wave.first(4) + wave.mid(8, 8), "RIFFWAVEfmt ");
        EXPECT_EQ(qFromLittleEndian<quint16>(wave.constData() + 22), 1) << "channels";
        EXPECT_EQ(qFromLittleEndian<quint16>(wave.constData() + 34), 16) << "bits";
        EXPECT_EQ(qFromLittleEndian<quint32>(wave.constData() + 40), wave.size() - HeaderSize);

        const int rate = qFromLittleEndian<qint32>(wave.constData() + 24);
        const std::vector<int> samples = SamplesOf(wave);
        EXPECT_LT(samples.size(), rate * 0.4);
        EXPECT_EQ(samples.front(), 0);
        EXPECT_EQ(samples.back(), 0);
        EXPECT_LT(
            std::abs(*std::ranges::max_element(samples, {}, [](int sample) { return std::abs(sample); })),
            32767);
        EXPECT_NEAR(LoudestLevel(samples, rate), -21, 3);
    }
}

} // namespace

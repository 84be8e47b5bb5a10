/*
 * Fills a table with one of nine window shapes and adds up its values and their squares. Build
 * checks the type before it touches the table, shapes the values, rewrites the first half for the
 * complementary form, and takes the sums last so that they match the final values. BesselI0 serves
 * the Kaiser shape.
 */
#include "dsp/spectra/YSignalWindow.h"

#include "core/YException.h"
#include "dsp/VectorRoutines.h"
#include "ipp/ipp.h"

#include <cmath>
#include <numbers>

using std::numbers::pi;

namespace {

template <class Shape> void Fill(std::vector<float>& values, Shape shape)
{
    for (int32_t i = 0; i < static_cast<int32_t>(values.size()); ++i) {
        values[i] = static_cast<float>(shape(i));
    }
}

void FillKaiser(std::vector<float>& values, double attenuation)
{
    // For 170 dB beta is 0.1102 * 161.3, about 17.8. Below 20 dB it is 0, which gives a
    // rectangular window, as BesselI0(0) is 1.
    const double beta = attenuation < 20 ? 0 : 0.1102 * (attenuation - 8.7);
    const double peak = BesselI0(beta);
    const auto size = static_cast<double>(values.size());
    Fill(values, [=](int32_t i) {
        // With 8 values, place is -1 at index 0 and 0 at index 4, where the window reaches 1; the
        // complementary form then gets 0 at index 0.
        const double place = 2 * i / size - 1; // centred on size / 2, unlike the other windows
        return BesselI0(beta * std::sqrt(1 - place * place)) / peak;
    });
}

} // namespace

void YSignalWindow::Build(int32_t size, YWindowType newType, YWindowForm form)
{
    if (newType < YWindowType::Rectangular || newType > YWindowType::Kaiser) {
        throw YException("Unknown signal window type.");
    }
    type = newType;
    values.resize(size);
    const double last = size - 1;
    // The ipps window functions multiply what is in the table, so it has to hold ones first.
    ippsSet_32f(1, values.data(), size);
    switch (type) {
    case YWindowType::Rectangular: break;
    case YWindowType::Hamming:
        Fill(values, [=](int32_t i) { return 0.53836 - 0.46164 * std::cos(2 * pi * i / last); });
        break;
    case YWindowType::Hann: ippsWinHann_32f_I(values.data(), size); break;
    case YWindowType::Blackman: ippsWinBlackman_32f_I(values.data(), size, -0.16f); break;
    case YWindowType::Cosine: Fill(values, [=](int32_t i) { return std::sin(pi * i / last); }); break;
    case YWindowType::Lanczos:
        Fill(values, [=](int32_t i) {
            const double angle = 2 * i / last - 1;
            return std::abs(angle) < 1e-50 ? 1 : std::sin(angle) / angle;
        });
        break;
    case YWindowType::Bartlett: ippsWinBartlett_32f_I(values.data(), size); break;
    case YWindowType::Gauss:
        Fill(values, [=](int32_t i) {
            const double deviation = (2 * i / last - 1) / 0.4;
            return std::exp(-0.5 * deviation * deviation);
        });
        break;
    case YWindowType::Kaiser: FillKaiser(values, kaiserAttenuation); break;
    }

    if (form == YWindowForm::Complementary) {
        const int32_t half = size / 2;
        for (int32_t i = 0; i < half; ++i) {
            values[i] = 1 - values[i + half];
        }
    }
    SumSSE(values.data(), size, &sum);
    ippsDotProd_32f(values.data(), values.data(), size, &sumOfSquares);
}

double BesselI0(double x)
{
    // term is (x/2)^k / k!, and its square is what the series adds. The loop ends once a square
    // falls below 1e-8 of the sum.
    double term = 1, result = 1;
    for (int k = 1; k <= 25; ++k) {
        term *= x / 2 / k;
        result += term * term;
        if (result * 1e-8 > term * term) {
            break;
        }
    }
    return result;
}

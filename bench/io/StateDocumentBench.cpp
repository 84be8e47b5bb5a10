/*
 * Times saving and loading a large XML state, whole and in parts. All but the hostile texts start
 * from one tree that is built once: Save does in one go what Write and Deflate do separately,
 * while Inflate and Parse are the two halves of loading. Further benchmarks feed the reader with
 * extreme texts and look up a single attribute.
 */
#include "core/YException.h"
#include "core/YRandom.h"
#include "core/text/YFormatter.h"
#include "io/streams/YMemoryStream.h"
#include "io/streams/YZLibStream.h"
#include "io/xml/XMLDocuments.h"
#include "io/xml/YXMLItem.h"

#include <benchmark/benchmark.h>

// What a host's "save" and "load" cost, for a state of one megabyte.
static const YXMLItem& GetState()
{
    // Built at the first call and shared by all benchmarks. The fixed seed gives the same 300 *
    // 120 = 36,000 attributes in every run, so that times can be compared.
    static const YXMLItem state = [] {
        YRandom<uint32_t> random(1);
        YXMLItem root("settings");
        for (int effect = 0; effect < 300; ++effect) {
            YXMLItem& item = root.AddSubItem(FormatText("Effect{0}", effect));
            for (int parameter = 0; parameter < 120; ++parameter) {
                // Divides by 2 to the power of 32, which brings a 32-bit number into the range
                // from 0 to just below 1.
                item.SetDoubleAttribute(FormatText("Parameter{0}", parameter), random.Next() / 4294967296.0);
            }
        }
        return root;
    }();
    return state;
}

// Has the same compact form as in Write, so that Deflate and Parse work on the text which that
// benchmark produces.
static YCharBuffer GetText()
{
    YMemoryStream text;
    WriteXMLDocument(GetState(), text, YXMLForm::Compact);
    text.Compact();
    return text.GetBuffer();
}

static void Save(benchmark::State& run)
{
    for (auto _ : run) {
        YMemoryStream chunk;
        WriteXMLCompressed(GetState(), chunk);
    }
}
BENCHMARK(Save)->Unit(benchmark::kMillisecond);

// The part of saving that nothing but zlib can make faster.
static void Deflate(benchmark::State& run)
{
    const YCharBuffer text = GetText();
    for (auto _ : run) {
        YMemoryStream chunk;
        YZLibStream packer;
        packer.Open(chunk, YZLibMode::Compress);
        packer.Write(text.GetBytes(), text.GetSize());
        // Belongs to the timed work: zlib holds data back until the stream is finished, so without
        // this the output would be incomplete.
        packer.Terminate();
    }
    // Counts the text before compression, so the rate is that of the input and not of the packed
    // bytes.
    run.SetBytesProcessed(run.iterations() * text.GetSize());
}
BENCHMARK(Deflate)->Unit(benchmark::kMillisecond);

static void Write(benchmark::State& run)
{
    for (auto _ : run) {
        YMemoryStream text;
        WriteXMLDocument(GetState(), text, YXMLForm::Compact);
    }
}
BENCHMARK(Write)->Unit(benchmark::kMillisecond);

static void Inflate(benchmark::State& run)
{
    YMemoryStream chunk;
    WriteXMLCompressed(GetState(), chunk);
    for (auto _ : run) {
        // The chunk serves all passes. Writing it left the position at its end, and so does each
        // pass that has read it through.
        chunk.Seek(0, YSeekOrigin::Start);
        YZLibStream unpacker;
        unpacker.Open(chunk, YZLibMode::Decompress);
        YMemoryStream text;
        unpacker.CopyTo(text);
    }
}
BENCHMARK(Inflate)->Unit(benchmark::kMillisecond);

static void Parse(benchmark::State& run)
{
    const YCharBuffer text = GetText();
    for (auto _ : run) {
        // A new stream over the same text starts at its beginning, so nothing has to be rewound
        // here.
        YMemoryStream source;
        source.ShareBuffer(text);
        YXMLItem loaded;
        ReadXMLFromStream(loaded, source);
    }
}
BENCHMARK(Parse)->Unit(benchmark::kMillisecond);

// Texts made to stall the reader: an opening, so many pieces, and an ending.
static void ParseHostile(
    benchmark::State& run, const char* opening, const char* piece, int count, const char* ending)
{
    // Put together before the loop, so only reading is timed. With Comments it has 3 + 100,000 * 8
    // + 4 = 800,007 bytes.
    std::string text = opening;
    for (int i = 0; i < count; ++i) {
        text += piece;
    }
    text += ending;
    for (auto _ : run) {
        YMemoryStream source;
        // The size must fit into 31 bits. The longest texts below, Elements and OneLine, have
        // 80,000,007 bytes.
        source.Attach(text.data(), static_cast<int32_t>(text.size()));
        YXMLItem loaded;
        RunGuarded("ParseHostile", [&] { ReadXMLFromStream(loaded, source); });
    }
}
BENCHMARK_CAPTURE(ParseHostile, Comments, "<a>", "<!--x-->", 100'000, "</a>")->Unit(benchmark::kMillisecond);
// One name 400,000 times: a reader that compared each attribute with all before it would need some
// 80 billion comparisons.
BENCHMARK_CAPTURE(ParseHostile, Attributes, "<a", " x=1", 400'000, " />")->Unit(benchmark::kMillisecond);
// The text of one element in 100,000 pieces, with a child after each: copying all earlier text for
// every piece would take quadratic time.
BENCHMARK_CAPTURE(ParseHostile, TextPieces, "<a>", "x<b/>", 100'000, "</a>")->Unit(benchmark::kMillisecond);
// A single value in which every four characters stand for one, so 400,000 shrink to 100,000.
BENCHMARK_CAPTURE(ParseHostile, Entities, "<a x=\"", "&lt;", 100'000, "\"/>")->Unit(benchmark::kMillisecond);
// Siblings and not nested, so this tries the number of elements and never their depth.
BENCHMARK_CAPTURE(ParseHostile, Elements, "<a>", "<b/>", 20'000'000, "</a>")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ParseHostile, OneLine, "<a>", "xxxxxxxxxx", 8'000'000, "</a>")
    ->Unit(benchmark::kMillisecond);

static void LookUpByName(benchmark::State& run)
{
    const YXMLItem& item = *GetState().GetSubItems()[0];
    for (auto _ : run) {
        // Without DoNotOptimize the compiler could drop a look-up whose result nobody uses.
        benchmark::DoNotOptimize(item.GetAttribute("parameter77"));
    }
}
BENCHMARK(LookUpByName);

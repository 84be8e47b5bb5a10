/*
 * Turns command-line arguments into HostOptions, driven by one table that holds each option's
 * name, value syntax, help and reading function. Arguments and the lines of an options file both
 * go through FindOption and Apply, so they share the same checks, and GetHelp prints the same
 * table. Options take effect from left to right, with a file's lines applied at the place where it
 * is named. Whatever can't be read ends in a std::runtime_error that names the cause.
 */
#include "host/HostOptions.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iomanip>
#include <sstream>
#include <stdexcept>

namespace {

constexpr int kLargestBlock = 8192;
// One day, 86,400 seconds.
constexpr double kLongestSong = 24 * 3600;

double ReadNumber(const std::string& text, double smallest, double largest)
{
    double number = 0;
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    // The whole text must be a number, so "12x" fails by its rest and "" by its error. The range
    // is tested as a negated "inside", because from_chars accepts "nan", which would pass a test
    // for "too small or too large".
    if (error != std::errc{} || rest != end || !(number >= smallest && number <= largest)) {
        std::ostringstream message;
        message << '"' << text << "\" is no number from " << smallest << " to " << largest << '.';
        throw std::runtime_error(message.str());
    }
    return number;
}

int ReadWholeNumber(const std::string& text, int smallest, int largest)
{
    // Read as a double, which holds every int exactly: "1e3" is 1000 and "2.5" is refused. The
    // range check comes first, so the cast can't overflow.
    const double number = ReadNumber(text, smallest, largest);
    if (number != static_cast<int>(number))
        throw std::runtime_error('"' + text + "\" is no whole number.");
    return static_cast<int>(number);
}

std::vector<std::string> Split(const std::string& text)
{
    // Starts with one part, so callers may use parts[0] even for an empty text. "60,,2" gives
    // "60", "" and "2", and the empty part is then refused as a number.
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == ',')
            parts.emplace_back();
        else
            parts.back() += c;
    }
    return parts;
}

void ReadBlockSizes(HostOptions& options, const std::string& text)
{
    // Drops the default of 512 and the sizes of an earlier option; notes and settings add up
    // instead.
    options.blockSizes.clear();
    for (const std::string& size : Split(text))
        options.blockSizes.push_back(ReadWholeNumber(size, 1, kLargestBlock));
}

void ReadNote(HostOptions& options, const std::string& text)
{
    const std::vector<std::string> parts = Split(text);
    if (parts.size() > 4)
        throw std::runtime_error('"' + text + "\" has more than four parts.");
    // "60,0.5,2,90" is key 60 at 0.5 seconds for 2 seconds with velocity 90. Parts left out at the
    // end keep the defaults of Note.
    HostOptions::Note note{ReadWholeNumber(parts[0], 0, 127)};
    if (parts.size() > 1)
        note.start = ReadNumber(parts[1], 0, kLongestSong);
    if (parts.size() > 2)
        note.length = ReadNumber(parts[2], 0, kLongestSong);
    // Starts at 1, since a velocity of 0 makes MidiEvent::MakeNote build a note-off.
    if (parts.size() > 3)
        note.velocity = ReadWholeNumber(parts[3], 1, 127);
    options.notes.push_back(note);
}

void ReadSetting(HostOptions& options, const std::string& text)
{
    // The last equals sign counts, so a parameter's name may contain others: "Mix=Wet=0.5@2" sets
    // "Mix=Wet" to 0.5 at 2 seconds. The @ is looked for only behind it, which leaves that
    // character free for names too.
    const size_t equals = text.rfind('=');
    if (equals == std::string::npos)
        throw std::runtime_error('"' + text + "\" names no value.");
    const std::string value = text.substr(equals + 1);
    const size_t at = value.find('@');
    HostOptions::Setting setting{text.substr(0, equals), ReadNumber(value.substr(0, at), 0, 1)};
    if (at != std::string::npos)
        setting.start = ReadNumber(value.substr(at + 1), 0, kLongestSong);
    options.settings.push_back(setting);
}

void ReadStressLength(HostOptions& options, const std::string& text)
{
    // "90s" is 90 seconds, up to 30 days, and "90" is 90 rounds. The field of the other kind is
    // left as it was.
    if (text.ends_with('s'))
        options.stressSeconds = ReadNumber(text.substr(0, text.size() - 1), 1, 30 * kLongestSong);
    else
        options.stressRounds = ReadWholeNumber(text, 1, 1'000'000'000);
}

// Declared early because the table points to it, while its body searches the table.
void ReadOptionsFile(HostOptions& options, const std::string& path);

struct Option {
    const char* name;
    // Empty for an option without a value; Apply and Read decide by this, not only the help.
    const char* argument;
    const char* help;
    // A plain function pointer, so the lambdas in the table can't capture anything.
    void (*read)(HostOptions& options, const std::string& text);
};

const Option kOptions[] = {
    {"vst2", "", "open it through VST 2 (usual for an .so file)",
        [](HostOptions& options, const std::string&) { options.interface = PluginInterface::VST2; }},
    {"vst3", "", "open it through VST 3 (usual for a bundle)",
        [](HostOptions& options, const std::string&) { options.interface = PluginInterface::VST3; }},
    {"block", "FRAMES[,FRAMES...]", "block sizes, taken in turn (512)", ReadBlockSizes},
    {"rate", "HERTZ", "sample rate (that of the input)",
        [](HostOptions& options, const std::string& text) {
            options.sampleRate = ReadWholeNumber(text, 1000, 768000);
        }},
    {"note", "KEY[,START[,SECONDS[,VELOCITY]]]", "play a MIDI note (at 0, 1 second, 100)", ReadNote},
    {"set", "PARAMETER=VALUE[@START]", "set a parameter by name or number, from 0 to 1", ReadSetting},
    {"load", "FILE", "load a state before playing; may stand several times",
        [](HostOptions& options, const std::string& text) { options.loadedStates.push_back(text); }},
    {"save", "FILE", "save the plug-in's state after playing",
        [](HostOptions& options, const std::string& text) { options.savedState = text; }},
    {"list", "", "list the parameters with their values after playing",
        [](HostOptions& options, const std::string&) { options.listsParameters = true; }},
    {"editor", "", "show its editor; the input repeats until that is closed",
        [](HostOptions& options, const std::string&) { options.showsEditor = true; }},
    {"stress", "ROUNDS|SECONDSs", "treat the plug-in at random, as hosts may", ReadStressLength},
    {"seed", "NUMBER", "what the random treatment starts from, to repeat it",
        [](HostOptions& options, const std::string& text) {
            // ReadNumber, because ReadWholeNumber ends at the largest int, about half of this
            // range.
            options.seed = static_cast<uint32_t>(ReadNumber(text, 0, UINT32_MAX));
        }},
    {"options", "FILE", "read options from a text file: one a line, no dashes", ReadOptionsFile},
    {"help", "", "show this text",
        [](HostOptions& options, const std::string&) { options.wantsHelp = true; }},
};

const Option& FindOption(const std::string& name)
{
    for (const Option& option : kOptions) {
        if (name == option.name)
            return option;
    }
    throw std::runtime_error("There is no option \"" + name + "\". Ask for --help.");
}

void Apply(HostOptions& options, const Option& option, const std::string& value)
{
    const bool takesValue = *option.argument != 0;
    // True for a missing value and for one too many. The second comes only from options files, as
    // Read passes "" to options that take none.
    if (takesValue == value.empty())
        throw std::runtime_error("The option \"" + std::string(option.name)
            + (takesValue ? "\" needs a value." : "\" takes no value."));
    option.read(options, value);
}

void ReadOptionsFile(HostOptions& options, const std::string& path)
{
    std::ifstream file(path);
    if (!file)
        throw std::runtime_error("The file " + path + " can't be read.");
    for (std::string line; std::getline(file, line);) {
        constexpr const char* kBlanks = " \t\r";
        // For a line of blanks the search gives npos, and npos + 1 is 0, so the whole line is
        // erased. The \r is there for files with Windows line ends.
        line.erase(line.find_last_not_of(kBlanks) + 1);
        line.erase(0, line.find_first_not_of(kBlanks));
        if (line.empty() || line[0] == '#')
            continue;
        // "note 60,0.5" splits into "note" and "60,0.5". Without a space, as in "list", the name
        // is the whole line. Only a space ends the name, not a tab.
        const size_t nameEnd = std::min(line.find(' '), line.size());
        const Option& option = FindOption(line.substr(0, nameEnd));
        // A file that named itself would otherwise be read without end.
        if (option.read == ReadOptionsFile)
            throw std::runtime_error("A file of options can't name another.");
        // Spaces inside the value stay, as parameter names may have them. The limit to the line's
        // size turns npos into an empty value, where substr would throw.
        Apply(options, option, line.substr(std::min(line.find_first_not_of(' ', nameEnd), line.size())));
    }
}

} // namespace

HostOptions HostOptions::Read(const std::vector<std::string>& arguments)
{
    HostOptions options;
    // Arguments without dashes fill these in order, wherever they stand between the options.
    std::filesystem::path* const files[] = {&options.library, &options.input, &options.output};
    size_t fileCount = 0;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& argument = arguments[i];
        if (!argument.starts_with("--")) {
            if (fileCount == std::size(files))
                throw std::runtime_error("There is one file too many: " + argument + ".");
            *files[fileCount++] = argument;
            continue;
        }
        const Option& option = FindOption(argument.substr(2));
        // The next argument is the value whatever it looks like, even with dashes in front. If
        // there is none, Apply gets "" and reports the missing value.
        const bool hasValue = *option.argument != 0 && i + 1 < arguments.size();
        Apply(options, option, hasValue ? arguments[++i] : "");
    }
    return options;
}

std::string HostOptions::GetHelp()
{
    std::ostringstream text;
    text << "Plays a WAV file through a plug-in.\n\n"
            "    brisalto-host [OPTIONS] PLUGIN [IN.WAV [OUT.WAV]]\n\n";
    for (const Option& option : kOptions) {
        const std::string usage = std::string("--") + option.name + ' ' + option.argument;
        // The longest usage, that of "note", has 39 characters, which leaves two blanks before its
        // help. The width holds for one output only, hence it is set for each line.
        text << "    " << std::left << std::setw(41) << usage << option.help << '\n';
    }
    return text.str();
}

#include "core/files/Paths.h"

#include "core/files/YFile.h"
#include "core/text/TextComparison.h"
#include "core/text/YStringList.h"

#include <algorithm>

namespace {

// The last separator before the file name, or -1.
int FindSeparator(const YString& path)
{
    const int backslash = path.ReverseFind(u'\\', path.GetLength());
    return backslash >= 0 ? backslash : path.ReverseFind(u'/', path.GetLength());
}

YString Before(const YString& text, int index) { return text.SubString(0, std::max(index, 0)); }

YString After(const YString& text, int index) { return text.SubString(index + 1, text.GetLength()); }

// Whether the path, which ends with a slash, ends with a step back: nothing is left to take away from it.
bool EndsWithStepBack(const YString& path)
{
    const int length = path.GetLength();
    return length > 2 && path[length - 2] == u'.' && path[length - 3] == u'.'
        && (length == 3 || path[length - 4] == u'/');
}

bool StartsWithStepBack(const YString& path)
{
    const int length = path.GetLength();
    return length >= 2 && path[0] == u'.' && path[1] == u'.' && (length == 2 || path[2] == u'/');
}

} // namespace

YString ToMachinePath(const YString& path)
{
    YString slashed = path;
    slashed.ReplaceChar(u'\\', "/");
    if (slashed == kMachineRoot) {
        return "/";
    }
    return slashed.SubString(0, 3) == YString(kMachineRoot) + "/" ? slashed.SubString(2, slashed.GetLength())
                                                                  : path;
}

YString FromMachinePath(const YString& typed)
{
    const bool isAbsolute = !typed.IsEmpty() && (typed[0] == u'/' || typed[0] == u'\\');
    return isAbsolute ? kMachineRoot + typed : typed;
}

YString NormalizePath(const YString& path)
{
    if (path.IsEmpty()) {
        return path;
    }
    const bool absolute = path.GetLength() >= 2 && path[1] == u':';
    YString normalized = absolute ? path : GetCurrentDirectory() + "/" + path;
    normalized.ReplaceChar(u'\\', "/");
    const int last = normalized.GetLength() - 1;
    return normalized[last] == u'/' ? Before(normalized, last) : normalized;
}

YString GetDirectoryPart(const YString& path) { return Before(path, FindSeparator(path)); }

YString GetFileName(const YString& path) { return After(path, FindSeparator(path)); }

YString GetFileNameWithoutExtension(const YString& path)
{
    const YString name = GetFileName(path);
    const int dot = name.ReverseFind(u'.', name.GetLength());
    return dot < 0 ? name : Before(name, dot);
}

YString GetFileExtension(const YString& path)
{
    const YString name = GetFileName(path);
    const int dot = name.ReverseFind(u'.', name.GetLength());
    return dot < 0 ? YString() : After(name, dot);
}

YString RemoveExtension(const YString& path)
{
    const YString extension = GetFileExtension(path);
    return extension.IsEmpty() ? path : Before(path, path.GetLength() - extension.GetLength() - 1);
}

YString AddExtension(const YString& text, const YString& extension) { return text + "." + extension; }

YString ChangeExtension(const YString& path, const YString& extension)
{
    const int dot = path.ReverseFind(u'.', path.GetLength());
    const bool dotInName = dot >= std::max(FindSeparator(path), 0);
    return AddExtension(dotInName ? Before(path, dot) : path, extension);
}

YString JoinPath(const YString& base, const YString& relative)
{
    if (base.IsEmpty()) {
        return relative;
    }
    if (relative.IsEmpty()) {
        return base;
    }
    YString folder = base;
    if (folder[folder.GetLength() - 1] != u'/') {
        folder.Append(u'/');
    }
    YString rest = relative[0] == u'/' ? After(relative, 0) : relative;
    while (folder.GetLength() > 1 && StartsWithStepBack(rest) && !EndsWithStepBack(folder)) {
        rest.Remove(0, 3);
        folder = Before(folder, folder.ReverseFind(u'/', folder.GetLength() - 2) + 1);
    }
    return folder + rest;
}

YString MakeRelativePath(const YString& path, const YString& base)
{
    if (CompareNoCase(path, base) == 0) {
        return {};
    }
    YStringList steps, baseSteps;
    path.Split(u'/', steps);
    base.Split(u'/', baseSteps);
    int32_t common = 0;
    while (common < std::min(steps.GetCount(), baseSteps.GetCount())
        && CompareNoCase(steps[common], baseSteps[common]) == 0) {
        common++;
    }
    if (common == 0) {
        return path;
    }

    YString relative;
    for (int32_t i = common; i < baseSteps.GetCount(); i++) {
        relative = JoinPath(relative, "..");
    }
    for (int32_t i = common; i < steps.GetCount(); i++) {
        relative = JoinPath(relative, steps[i]);
    }
    return relative;
}

YString ResolveRelativePath(const YString& file, const YString& relative)
{
    return JoinPath(GetDirectoryPart(file), relative);
}

#pragma once

#include "online/YWebRequest.h"

// What users ask of the maker's web service: the newest version, and that it takes a note.

inline constexpr char kUpdateCheckScript[] = "updatecheck.php";
inline constexpr char kSubmissionScript[] = "submitnoteprog.php";

// Takes a form to an address and waits for the reply. What it throws passes on.
using YWebCarrier = std::function<YWebReply(const YString& url, const YWebForm& form)>;

// The address of a script or a page. Throws when the configuration names no service.
YString RequireWebServiceURL(const YString& path);

[[noreturn]] void ThrowConnectionError();

// The version that the service names, unless it is this one. Throws the connection error.
std::optional<YString> AskForNewerVersion(const YString& product, const YWebCarrier& carry);
YString GetDownloadPageURL(const YString& product);

struct YSubmission {
    YString subject;
    YString code;
    YString text;
    YString email;
};

// By which the service tells the plug-in's submissions from others. It changes with the year.
YString MakeSubmissionCode();

// Throws unless the service took it: its own words, or without any the connection error.
void PostSubmission(const YString& url, const YSubmission& submission, const YWebCarrier& carry);

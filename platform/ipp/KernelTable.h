/*
 * Gathers the kernels built for one Path into a constant table.
 */
#pragma once

#include "ipp/FilterKernels.h"
#include "ipp/FunctionKernels.h"
#include "ipp/TransformKernels.h"

namespace {

template <class Path>
constexpr ipp::Kernels kKernelsOf{
    // The entries follow the member order of ipp::Kernels, as they are assigned by position.
    Transform<Path>::kKernels,
    Functions<Path>::Magnitude,
    Functions<Path>::Phase,
    Functions<Path>::SinCosFloats,
    Functions<Path>::SinCosDoubles,
    Functions<Path>::Power,
    Filters<Path, IppsIIRState64f_32f, float>::Run,
    Filters<Path, IppsIIRState_64f, double>::Run,
};

} // namespace

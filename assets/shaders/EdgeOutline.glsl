// Ink where depth jumps: a flat surface, however steep, has none.
//@ screen
//@ depth off
//@ blend alpha
//@ color _InkColor 2B1E33 1
//@ float _Thickness 2                pixels of a picture 720 high
//@ float _DepthThreshold 0.02        of the distance
//@ float _MaxDistance 60             metres
//@ float _Darken 0.55
//@ float _InkMix 0.65

#ifdef FRAGMENT
uniform sampler2D _CameraDepth;

vec4 Shade()
{
    float reach = max(_Thickness * Picture.y / 1440.0, 0.6);
    vec2 pixel = reach / Picture.xy;
    float middle = texture(_CameraDepth, Uv.xy).r;
    vec2 across = vec2(texture(_CameraDepth, Uv.xy - vec2(pixel.x, 0.0)).r, texture(_CameraDepth, Uv.xy + vec2(pixel.x, 0.0)).r);
    vec2 upright = vec2(texture(_CameraDepth, Uv.xy - vec2(0.0, pixel.y)).r, texture(_CameraDepth, Uv.xy + vec2(0.0, pixel.y)).r);
    // On a plane the middle is the mean of its neighbours.
    float jump = max(abs(across.x + across.y - 2.0 * middle), abs(upright.x + upright.y - 2.0 * middle));
    float near = min(middle, min(min(across.x, across.y), min(upright.x, upright.y)));
    // Depth counts 1/distance, or without perspective the distance itself. The jump is wanted as a share of the distance.
    bool isFlat = CameraRight.w > 0.5;
    float range = Picture.w - Picture.z;
    float distance = isFlat ? Picture.z + near * range : Picture.z * Picture.w / (Picture.w - near * range);
    float relative = isFlat ? jump * range / distance : jump * distance / Picture.z;
    float edge = smoothstep(_DepthThreshold, _DepthThreshold * 2.0, relative) *
                 (1.0 - smoothstep(_MaxDistance * 0.6, _MaxDistance, distance));
    if (edge < 0.01)
        discard;
    return vec4(_InkColor.rgb * (1.0 - _Darken * 0.2), edge * _InkMix);
}
#endif

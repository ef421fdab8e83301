// The finished picture of the world onto the window or a texture. Its bytes are what a screen shows, not linear light.
//@ screen
//@ depth off
//@ vector _Tint 1 1 1 1
//@ vector _Grade 1 1 1 0             saturation, contrast, brightness of the corners
//@ keyword SMOOTH
//@ keyword SEE_THROUGH
//@ keyword ENCODE                  where the picture can only be read as linear light

#ifdef FRAGMENT
uniform sampler2D _CameraPicture;

#ifdef ENCODE
vec3 At(vec2 place)
{
    vec3 c = texture(_CameraPicture, place).rgb;
    return mix(c * 12.92, 1.055 * pow(c, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c));
}
#else
vec3 At(vec2 place) { return texture(_CameraPicture, place).rgb; }
#endif

#ifdef SMOOTH
// Blurs along an edge, never across it: an edge is where brightness jumps.
vec3 Smoothed(vec2 place)
{
    vec2 pixel = 1.0 / Picture.xy;
    vec3 middle = At(place);
    float m = Brightness(middle);
    float nw = Brightness(At(place + vec2(-0.5, 0.5) * pixel));
    float ne = Brightness(At(place + vec2(0.5, 0.5) * pixel));
    float sw = Brightness(At(place + vec2(-0.5, -0.5) * pixel));
    float se = Brightness(At(place + vec2(0.5, -0.5) * pixel));
    float low = min(m, min(min(nw, ne), min(sw, se)));
    float high = max(m, max(max(nw, ne), max(sw, se)));
    if (high - low < max(0.04, high * 0.1))
        return middle;
    vec2 way = vec2((sw + se) - (nw + ne), (ne + se) - (nw + sw));
    way = clamp(way / (min(abs(way.x), abs(way.y)) + 0.02), -4.0, 4.0) * pixel;
    vec3 close = 0.5 * (At(place - way / 6.0) + At(place + way / 6.0));
    vec3 wide = 0.5 * close + 0.25 * (At(place - way * 0.5) + At(place + way * 0.5));
    float b = Brightness(wide);
    return b < low || b > high ? close : wide;
}
#endif

vec4 Shade()
{
#ifdef SMOOTH
    vec3 color = Smoothed(Uv.xy);
#else
    vec3 color = At(Uv.xy);
#endif
    float alpha = 1.0;
#ifdef SEE_THROUGH
    alpha = texture(_CameraPicture, Uv.xy).a;
    color *= pow(alpha, 0.5454); // alpha was multiplied in as linear light, and is wanted in what a screen shows
#endif
    vec2 corner = Uv.xy * 2.0 - 1.0;
    float outside = dot(corner, corner);
    vec3 atmosphere = mix(_TornikAtmoColor.rgb * (0.35 + 0.65 * Brightness(color)), color * (0.4 + 0.6 * _TornikAtmoColor.rgb),
                          _TornikAtmoContrast);
    // Thick around and thin in the middle, where runners and what lies ahead must still be told apart.
    color = mix(color, atmosphere, _TornikAtmoColor.w * mix(0.26, 0.68, smoothstep(0.25, 1.7, outside)));
    color = mix(vec3(Brightness(color)), color, _Grade.x);
    color = (color - 0.5) * _Grade.y + 0.5;
    color *= _Tint.rgb * mix(1.0, _Grade.z, smoothstep(0.5, 2.0, outside));
    return vec4(color, alpha);
}
#endif

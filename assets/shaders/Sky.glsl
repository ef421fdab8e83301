// From the horizon up to the top, with a disc for the sun and a haze around it.
//@ screen
//@ color _TopColor 4FB8F5 1
//@ color _HorizonColor DDF4FF 1
//@ color _SunColor FFE27A 1
//@ color _AuroraColor 000000 0
//@ feature AURORA _AuroraColor

#ifdef FRAGMENT
vec4 Shade()
{
    vec3 way = normalize(WorldPosition);
    float height = clamp(way.y * 1.6 + 0.02, 0.0, 1.0);
    vec3 color = mix(_HorizonColor.rgb, _TopColor.rgb, 1.0 - (1.0 - height) * (1.0 - height));
    float sun = dot(way, SunDirection.xyz);
    color = mix(color, _SunColor.rgb, 0.35 * smoothstep(0.9, 1.0, sun));
    color = mix(color, _SunColor.rgb * 1.1, smoothstep(0.9972, 0.9978, sun));
#ifdef AURORA
    float band = sin(way.x * 5.0 + sin(way.x * 11.0 + Time.x * 0.2) + Time.x * 0.1);
    float curtain = exp(-18.0 * abs(way.y - 0.34 - 0.07 * band)) * (0.7 + 0.3 * sin(way.x * 60.0 + Time.x));
    color += _AuroraColor.rgb * _AuroraColor.a * curtain;
#endif
    return vec4(color * (1.0 - 0.75 * _TornikDim), 1.0);
}
#endif
